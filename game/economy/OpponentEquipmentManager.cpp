/*
 * Turns the boss table into what an opponent wears and rides. Load reads the rows into a map keyed
 * by zone; every getter looks its zone up there through GetBossBlueprint, and GetBossEquipment has
 * Dress and FindPart turn the row into a rider and a bike. Gear sets and parts come from their own
 * managers, which need their data by then. While the map is empty, the blueprint's defaults
 * answer.
 */
#include "game/economy/OpponentEquipmentManager.h"

#include "engine/core/PerRun.h"
#include "engine/data/Enum.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/DesignTable.h"
#include "game/economy/RiderGearManager.h"

#include <cstdlib>
#include <map>

using ZarvoNet::Qrux::UserData::Equipment;

namespace OpponentEquipmentManager {
namespace {

constexpr int everyOtherZone = -1;
Engine::PerRun<std::map<int, OpponentEquipmentBlueprint>> bossBlueprints;

OpponentEquipmentBlueprint ReadBoss(CSVReaderStreamingAssets& line) {
    return {.nameLocKey = line.At("Name").GetNextString(),
            .riderGearSetId = line.At("Gear set").GetNextString(),
            .bikeSetName = line.At("Bike set").GetNextString(),
            .zone = line.At("Zone").GetNextInt(0),
            .bikeTier = line.At("Bike tier").GetNextInt(0)};
}

// The last of the finest parts of this tier, or of the nearest one that has any.
const BikePart* FindPart(BikePartType type, int tier) {
    // Nearness counts before rarity. For tier 3, parts of tiers 2 and 4 both rank -1, so rarity
    // decides between them.
    const auto rank = [&](const BikePart& part) {
        return std::pair(-std::abs(part.tier - tier), part.rarity);
    };
    const BikePart* best = nullptr;
    for (const BikePart* part : BikePartManager::GetAllBikePartsOfType(type))
        if (!best || rank(*part) >= rank(*best)) best = part;
    return best;
}

Equipment::Rider Dress(std::string_view riderGearSetId) {
    const RiderGearSet* set = RiderGearManager::GetRiderGearSet(riderGearSetId);
    const auto others = RiderGearManager::GetAllRiderGearFallbackSets();
    // An id that names no set gets the first fallback set, and the basic rider if there is none.
    if (!set && !others.empty()) set = others.front();
    if (!set) return Equipment::Rider::CreateBasic();
    Equipment::Rider rider;
    rider.SetFromRiderGearSet(*set);
    return rider;
}

}  // namespace

Engine::Promise<> Load(Engine::Component& listener) {
    // Filled apart from the shared map, so a read that fails leaves the earlier blueprints in
    // place.
    std::map<int, OpponentEquipmentBlueprint> all;
    std::vector<DesignTable> tables{{"Boss Equipment.csv", 16, 1, [&](CSVReaderStreamingAssets& line) {
                                         auto boss = ReadBoss(line);
                                         // A later row for the same zone replaces the earlier one.
                                         all[boss.zone] = std::move(boss);
                                     }}};
    co_await DesignTable::Read(listener, std::move(tables));
    *bossBlueprints = std::move(all);
}

OpponentEquipmentBlueprint GetBossBlueprint(int zoneNumber) {
    // The row under -1 comes back with -1 as its zone, not with the number asked for.
    for (const int zone : {zoneNumber, everyOtherZone})
        if (const auto found = bossBlueprints->find(zone); found != bossBlueprints->end())
            return found->second;
    return {.zone = zoneNumber};
}

Equipment GetBossEquipment(int zoneNumber) {
    const OpponentEquipmentBlueprint blueprint = GetBossBlueprint(zoneNumber);
    Equipment equipment;
    equipment.rider = Dress(blueprint.riderGearSetId);
    for (const BikePartType type : Engine::ValuesOf<BikePartType>())
        if (const BikePart* part = FindPart(type, blueprint.bikeTier)) equipment.EquipBikePart(*part);
    return equipment;
}

std::string GetBossName(int zoneNumber) {
    return GetBossBlueprint(zoneNumber).nameLocKey;
}

}  // namespace OpponentEquipmentManager
