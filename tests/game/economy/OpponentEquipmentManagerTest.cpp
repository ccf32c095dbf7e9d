/*
 * Checks who the boss of a zone is and what he rides and wears, with the game's tables and with
 * small ones that leave gaps. Bike parts and rider gear are loaded before the opponents in both
 * tests.
 */
#include "engine/core/Application.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/economy/RiderGearManager.h"
#include "tests/game/economy/SmallTables.h"

#include <gtest/gtest.h>

using namespace OpponentEquipmentManager;

TEST(OpponentEquipmentManager, DressesEveryBoss) {
    const Engine::Application application;
    // Asked before any table is loaded, since the names do not depend on Load.
    EXPECT_EQ(GetBossName(7), "Vorn");
    for (const auto load : {BikePartManager::Load, RiderGearManager::Load, OpponentEquipmentManager::Load})
        ASSERT_EQ(LoadTables(load), "");
    // Zone 9 has no boss of its own and gets a stranger with parts of tier 1.
    for (const auto& [zone, tier] : {std::pair(1, 1), {2, 3}, {6, 7}, {9, 1}}) {
        const auto boss = GetBossEquipment(zone);
        EXPECT_TRUE(boss.hasValidBike() && boss.hasValidRider()) << zone;
        EXPECT_EQ(boss.bike.GetPart(BikePartType::Engine)->id, "engine_t" + std::to_string(tier) + "_epic");
    }
    EXPECT_EQ(GetBossName(9), "The Stranger");
    // No chance is involved: the same zone gives the same equipment each time.
    EXPECT_EQ(GetBossEquipment(3), GetBossEquipment(3));
}

TEST(OpponentEquipmentManager, TakesTheNextBestWhereTheTablesNameNothing) {
    const SmallTables tables;
    // The tier counts before the rarity, so the epic "a" of tier 1 loses to the rare parts of tier
    // 3, and of the equal "c" and "d" the later one is taken. Tier 7, which zone 2 asks for, falls
    // back to 3 as well.
    tables.Fill("Bike Upgrades - Engine",
                "1,,Epic,,,,,,a\n3,,Common,,,,,,b\n3,,Rare,,,,,,c\n3,,Rare,,,,,,d\n");
    tables.Fill("Boss Equipment", "1,Boss,nowhere,3\n2,Boss,nowhere,7\n");
    for (const auto load : {BikePartManager::Load, RiderGearManager::Load, OpponentEquipmentManager::Load})
        ASSERT_EQ(LoadTables(load), "");
    for (const int zone : {1, 2})
        EXPECT_EQ(GetBossEquipment(zone).bike.bikePartsIds.at(BikePartType::Engine), "d");
}
