/*
 * Checks what a player rides and wears: swapping parts, changing between gear sets and single
 * garments, the copy made for a racer, and saving as JSON. MakeBasic gives most tests a dressed
 * rider and a complete bike to change. Ids that the catalogues do not know come up repeatedly,
 * since saved equipment has to survive them. The last test turns to player levels and brings its
 * own small table in place of the fixture.
 */
#include "engine/data/Json.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/PlayerProgression.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/economy/SmallTables.h"

using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::PlayerProgression;
using Dialect = Engine::Json::Dialect;

namespace {

class EquipmentTest : public EconomyTest {
protected:
    static Equipment MakeBasic() {
        // A new Equipment names no bike parts yet, so rider and bike are filled in before a test
        // relies on them.
        Equipment equipment;
        equipment.rider = Equipment::Rider::CreateBasic();
        equipment.bike = Equipment::Bike::CreateBasic();
        return equipment;
    }
};

}  // namespace

TEST_F(EquipmentTest, ABikeIsWhatItsPartsAddUpTo) {
    Equipment equipment = MakeBasic();
    EXPECT_TRUE(equipment.hasValidBike());
    const int before = equipment.bike.totalStats();
    const BikePart& part = *BikePartManager::GetBikePart("engine_t3_epic");
    // The old part has to be looked up before the swap, as GetPart gives the new one afterwards.
    const BikePart& old = *equipment.bike.GetPart(BikePartType::Engine);
    EXPECT_TRUE(equipment.EquipBikePart(part));
    // The result tells whether anything changed, so putting on the same part again gives false.
    EXPECT_FALSE(equipment.EquipBikePart(part));
    EXPECT_EQ(equipment.bike.totalStats() - before,
              part.speed + part.acceleration + part.traction - old.speed - old.acceleration - old.traction);
    // One engine of tier 3 does not lift a bike whose other parts are of tier 1.
    EXPECT_EQ(equipment.bike.tier(), 1);

    equipment.bike.bikePartsIds[BikePartType::Engine] = "of another version";
    equipment.bike.bikePartsIds.erase(BikePartType::Wheels);
    EXPECT_FALSE(equipment.hasValidBike());
    // An unknown id and a missing entry both fall back to the first common part, so there is still
    // something to show although the bike is not valid. This is not the rare part that CreateBasic
    // puts on.
    EXPECT_EQ(equipment.bike.GetPart(BikePartType::Engine)->id, "engine_t1_common");
    EXPECT_EQ(equipment.bike.GetPart(BikePartType::Wheels)->id, "wheels_t1_common");
}

TEST_F(EquipmentTest, TheRiderComesBackFromAGearSetAsHeWas) {
    Equipment equipment = MakeBasic();
    Equipment::Rider& rider = equipment.rider;
    rider.SetRiderGearDecal(RiderGearType::Jersey, "gear_krokodyn_jersey");
    // An unknown id has to come through the stash unchanged as well.
    rider.SetRiderGearDecal(RiderGearType::Boots, "of another version");
    const Equipment::Rider mixed = rider;
    // The mixed garments have to be stashed before the gear set is put on, since the set replaces
    // them. The set is then stashed in its turn before the mix returns.
    rider.StashRiderGearMixed();
    rider.SetFromRiderGearSet(*RiderGearManager::GetRiderGearSet("boss_zone1"));
    EXPECT_NE(rider, mixed);
    rider.StashRiderGearSet();
    rider.ApplyStashedRiderGearMixed();
    EXPECT_EQ(rider, mixed);
    EXPECT_TRUE(equipment.hasValidRiderAndGearSet());
}

TEST_F(EquipmentTest, RacersWearTheChoicesOfTheirOwner) {
    Equipment equipment = MakeBasic();
    equipment.overrideBikePartColor0["plastic_t1_rare"] = "rough_sand";
    const Equipment racer = equipment.ForRacer();
    EXPECT_EQ(racer, equipment);
    // The racer's copy carries the chosen colours but no stashed garments.
    EXPECT_TRUE(racer.rider.riderGearSetDecalStashed.empty());

    const std::string json = Engine::Json::Write(equipment, Dialect::Typed);
    // Parts are saved under the name of their type and not its number.
    EXPECT_NE(json.find("\"Engine\":\"engine_t1_rare\""), std::string::npos) << json;
    EXPECT_EQ(Engine::Json::Read<Equipment>(json), equipment);
    EXPECT_EQ(Engine::Json::Write(Equipment(), Dialect::Typed).find("Engine"), std::string::npos);
}

TEST_F(EquipmentTest, OpponentsOfBeginnersShowNoDecals) {
    Equipment equipment = MakeBasic();
    equipment.overrideBikePartDecal["plastic_t1_rare"] = "decal_krokodyn_plastic_t1";
    equipment.SetToDefaultDecals();
    EXPECT_TRUE(equipment.overrideBikePartDecal.empty());
    EXPECT_TRUE(equipment.hasValidRider());
    EXPECT_EQ(equipment.rider.GetRiderGearDecal(RiderGearType::Helmet), nullptr);

    // A rider who has nothing on yet is dressed by the same call.
    Equipment undressed;
    undressed.SetToDefaultDecals();
    EXPECT_TRUE(undressed.hasValidRider());
}

TEST(PlayerProgression, RisesThroughTheLevels) {
    const SmallTables tables;
    // The first line holds the experience for level 1, and the second cell of the others is the
    // factor to the next level: 100, 150, 225, and then 337.5, which is rounded to 340. The third
    // cell is the experience target.
    tables.Write("Player Experience Progression", "100,,\n1-2,1.5,7\n3-98,1.5,9\n");
    ASSERT_EQ(LoadTables(PlayerProgression::LoadPlayerExperienceProgression), "");
    for (const auto& [level, xp] : {std::pair(1, 100), {2, 150}, {3, 225}, {4, 340}})
        EXPECT_EQ(PlayerProgression::CalculateMaxXpForLevel(level), xp) << level;
    EXPECT_EQ(PlayerProgression::GetExperienceTargetForLevel(3), 9);

    PlayerProgression player;
    // 250 is just 100 for level 1 and 150 for level 2, so level 3 begins with nothing left over.
    EXPECT_EQ(player.AddXp(250).levelsGained, 2);
    EXPECT_EQ(player.level, 3);
    EXPECT_EQ(player.currentXp, 0);
    // A negative amount takes nothing away: the 45 that follow stand alone, and 45 of 225 are a
    // progress of 0.2.
    player.AddXp(-5);
    EXPECT_EQ(player.AddXp(45).levelXpAfter, 45);
    EXPECT_NEAR(player.levelProgress(), 0.2, 1e-6);
    // Level 99 lies behind the last line of the table, and no more experience is gained there.
    player.level = 99;
    EXPECT_EQ(player.AddXp(10).xpGained, 0);
}
