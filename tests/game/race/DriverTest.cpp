#include "engine/core/Application.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/FuzzyAI.h"
#include "game/race/GameCore.h"
#include "game/race/GameMode.h"
#include "game/race/PedalToTheMetalAI.h"
#include "game/simulation/Player.h"
#include "game/simulation/PlayerPhysics.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Race : GameMode {
    void OnFixedStep() override { gameCore.FixedTick(); }
};

// The time of a driver on a short generated track; above a minute when he does not get there.
template <class Driver>
float TimeOn(uint64_t seed, float length = 150, double engine = 0.5) {
    Application application;
    auto& race = SceneObject::Create("Race").Add<Race>();
    LevelData data;
    data.trackData = TrackGenerator(seed).Generate({.length = length, .laps = 1});
    race.gameCore.LoadLevel(std::move(data), {});
    application.RunFrame();
    Player& player = Player::InstantiateAI<Driver>(*race.gameCore.level, {});
    player.physics->SetBikePartAttributes({engine, engine, 0.5, 0.5, 0.5});
    race.gameCore.AddPlayer(player);
    application.RunFor(0.5);
    EXPECT_LT(player.distanceTraveled(), 0);  // he waits for the gate
    race.gameCore.StartRace();
    while (!player.hasCrossedFinishLine && player.raceTime < 60) application.RunFrame();
    return player.raceTime;
}

TEST(DriverTest, RidesGeneratedTracksToTheFinish) {
    for (const uint64_t seed : {1, 2, 3}) {
        SCOPED_TRACE(seed);
        const float time = TimeOn<FuzzyAI>(seed);
        EXPECT_LT(time, 25);
        EXPECT_EQ(TimeOn<FuzzyAI>(seed), time);  // and does so again
    }
    EXPECT_LT(TimeOn<PedalToTheMetalAI>(1), 60);
}

TEST(DriverTest, IsFasterOnABetterBike) {
    EXPECT_LT(TimeOn<FuzzyAI>(1, 400, 1), TimeOn<FuzzyAI>(1, 400, 0) - 0.5f);
}

}  // namespace
