/*
 * Checks two versus screens without a server: where the leaderboard puts a player who is not in
 * the list, and which part of a card shows for each state of a challenge. The same card goes
 * through all the states, so each Init has to undo what the one before it showed.
 */
#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "game/versus/VersusCard.h"
#include "game/versus/VersusLeaderboardMenu.h"

#include <gtest/gtest.h>

using Score = VersusLeaderboardMenu::Score;

TEST(VersusLeaderboardMenu, APlayerWhoIsNotListedStandsWhereHisTrophiesBelong) {
    struct Case {
        std::vector<int64_t> ranks;
        std::vector<int> trophies;
        int own;
        std::vector<int64_t> expected;
        size_t place;
    };
    // An equal count goes before the listed one: 88 takes rank 39 and moves the others to 40 and
    // 41. A new leader gets 38 - 1 = 37 and moves nobody. A rank of 0 is worked out from its
    // neighbours, or stays 0 if no rank is known.
    const Case cases[] = {{{38, 39, 40}, {91, 88, 85}, 88, {38, 39, 40, 41}, 1},
                          {{38, 39, 40}, {91, 88, 85}, 10, {38, 39, 40, 41}, 3},
                          {{38, 39, 40}, {91, 88, 85}, 95, {37, 38, 39, 40}, 0},
                          {{0, 39, 40}, {91, 88, 85}, 87, {38, 39, 40, 41}, 2},
                          {{0, 0}, {9, 8}, 7, {0, 0, 0}, 2}};
    for (const Case& given : cases) {
        std::vector<Score> scores;
        for (size_t i = 0; i < given.ranks.size(); ++i)
            scores.push_back({.rank = given.ranks[i], .trophies = given.trophies[i]});
        VersusLeaderboardMenu::Insert(scores, {.trophies = given.own, .user = {.userId = "me"}});
        std::vector<int64_t> ranks;
        for (const Score& score : scores) ranks.push_back(score.rank);
        EXPECT_EQ(ranks, given.expected) << given.own;
        EXPECT_EQ(scores[given.place].user.userId, "me");
    }
}

TEST(VersusCard, TellsHowAMatchStands) {
    const Engine::Application application;
    VersusCard& card =
        *Engine::Resources::Load<Engine::Template>("Versus/Card")->Instantiate().Find<VersusCard>();
    card.Init({}, 2);
    EXPECT_TRUE(card.newRoot->isActive());
    card.Init(Challenge{.levelId = "zone1-04", .secondsUsed = 20.5f}, 2);
    EXPECT_TRUE(card.activeRoot->isActive());
    EXPECT_FALSE(card.newRoot->isActive());
    // 120 seconds less the 20.5 used leaves 99.5.
    EXPECT_NE(card.activeTimeLeft->text.find("99.5"), std::string::npos) << card.activeTimeLeft->text;
    card.Init(Challenge{.status = Challenge::Status::Rewarded}, 2);
    EXPECT_TRUE(card.activeRoot->isActive());
    card.Init(Challenge{.status = Challenge::Status::Finished}, 2);
    EXPECT_TRUE(card.completedRoot->isActive());
}
