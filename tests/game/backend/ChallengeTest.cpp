/*
 * Checks how versus challenges are compared and shown, and how the table of leagues is read,
 * looked up and refused when it contradicts itself.
 */
#include "engine/core/Application.h"
#include "game/backend/Challenge.h"
#include "game/economy/VersusRanking.h"
#include "tests/game/economy/SmallTables.h"

#include <gtest/gtest.h>

TEST(Challenge, TellsWhoWasFasterAndWhatItCost) {
    // out has no finish time. It loses to any challenge that has one, and two of its kind are
    // equal.
    const Challenge fast{.finishTime = 58.9}, slow{.finishTime = 61.2}, out;
    EXPECT_EQ(fast.CompareTo(slow), -1);
    EXPECT_EQ(slow.CompareTo(fast), 1);
    EXPECT_EQ(out.CompareTo(slow), 1);
    EXPECT_EQ(slow.CompareTo(out), -1);
    EXPECT_EQ(out.CompareTo(out), 0);

    // The flag matters only for zero, which has no sign of its own: false gives "-0", true gives
    // "+0".
    for (const auto& [trophies, text] : {std::pair(12, "+12"), {-3, "-3"}, {0, "-0"}})
        EXPECT_EQ(Challenge{.trophiesWonOrLost = trophies}.GetTrophiesWonOrLostText(false), text);
    EXPECT_EQ(Challenge().GetTrophiesWonOrLostText(true), "+0");
    // 5 - 8 would be -3, but trophies stop at 0.
    EXPECT_EQ((Challenge{.trophiesBeforeChallenge = 5, .trophiesWonOrLost = -8}.trophiesAfterChallenge()), 0);
}

TEST(VersusRanking, GivesTheHighestLeagueForNumbersAboveIt) {
    const Engine::Application application;
    EXPECT_EQ(VersusRanking::maxRank(), 0);
    EXPECT_EQ(VersusRanking::GetRanking(1).tierNumber, 0);
    ASSERT_EQ(LoadTables(VersusRanking::LoadRankings), "");
    EXPECT_EQ(VersusRanking::GetRanking(2).localizationKey, "CSV/League_2");
    EXPECT_EQ(VersusRanking::GetRanking(99).tierNumber, VersusRanking::maxRank());
}

TEST(VersusRanking, RefusesTwoLeaguesOfOneNumber) {
    const SmallTables tables;
    tables.Fill("Versus Ranking", "1,a,,,0,,0\n1,b,,,0,,0\n");
    EXPECT_EQ(LoadTables(VersusRanking::LoadRankings),
              "Versus Ranking.csv, line 3, cell 1: There are two leagues of this number");
}
