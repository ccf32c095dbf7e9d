#pragma once

#include "engine/core/Promise.h"
#include "game/economy/records/Equipment.h"

#include <string>

/// The opponents who guard the ways into the next zones.
namespace OpponentEquipmentManager {

struct OpponentEquipmentBlueprint {
    std::string nameLocKey = "Vorn";  ///< the name itself, the same in every language
    std::string riderGearSetId;
    std::string bikeSetName = "unbranded";  ///< the designer's
    int zone = 1;                           ///< -1 for those without a boss of their own
    int bikeTier = 1;
};

Engine::Promise<> Load(Engine::Component& listener);

OpponentEquipmentBlueprint GetBossBlueprint(int zoneNumber);
/// What the boss wears and rides; always a whole bike and a dressed rider.
ZarvoNet::Qrux::UserData::Equipment GetBossEquipment(int zoneNumber);
std::string GetBossName(int zoneNumber);

}  // namespace OpponentEquipmentManager
