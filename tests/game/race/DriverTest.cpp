/*
 * Lets computer drivers ride without anybody at the keys and checks that they reach the finish,
 * ride alike for the same seed, wait for the gate and get going on hard ground. Two tests use the
 * helper, which builds a track from a seed and hands back the drivers' recordings. The others set
 * up a live race, add players steered by an AI and move time on by hand. An Application has to
 * exist before the race is built, so it is declared first.
 */
#include "engine/core/Application.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/DriverRace.h"
#include "game/race/FuzzyAI.h"
#include "game/race/PedalToTheMetalAI.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "tests/game/race/RaceTest.h"

using namespace Engine;

namespace {

using DriverRace::Driver;

// The application lives no longer than the call, so two rides with the same seed share neither
// scene nor clock. Callers index the runs in the order of the drivers they passed.
std::vector<DriverRace::Run> Ride(uint64_t seed, const std::vector<Driver>& drivers) {
    const Application application;
    LevelData level;
    level.trackData = TrackGenerator(seed).Generate({.length = 200, .laps = 1});
    return DriverRace::Ride(level, drivers);
}

}  // namespace

TEST(Drivers, RideGeneratedTracksToTheFinish) {
    const std::vector<Driver> drivers{{.skill = 1, .bike = 1},
                                      {.skill = 0.6, .courage = 0.6, .bike = 0.5},
                                      {.skill = 0, .courage = 0, .bike = 0}};
    for (const uint64_t seed : {1, 2, 3, 4}) {
        SCOPED_TRACE(seed);
        const auto runs = Ride(seed, drivers);
        for (const auto& [replay, crashes] : runs) {
            EXPECT_TRUE(replay.header.didFinish);
            EXPECT_GT(replay.recordingLength(), replay.header.finishTime);
            // A recording goes on after the finish, but not for long: with a finish at 40 it has
            // to end between 40 and 46, with the rider fallen or nearly at rest.
            EXPECT_LT(replay.recordingLength(), replay.header.finishTime + 6);
            const PlayerSnapshot& last = replay.snapshots.back();
            EXPECT_TRUE(last.isCrashing || last.frameSpeed() < 3);
        }
        // The better ones on better bikes are clearly faster.
        EXPECT_LT(runs[0].replay.header.finishTime + 1, runs[2].replay.header.finishTime);
    }
}

TEST(Drivers, RideTheSameWayAgain) {
    // The serialised text is compared instead of the finish time, so a small difference on the way
    // shows up too.
    const auto replay = [] { return Ride(5, {{.skill = 0.5}, {}})[0].replay.Serialize(); };
    EXPECT_EQ(replay(), replay());
}

TEST(Drivers, WaitAtTheGateAgainAfterARestart) {
    const Application application;
    TestRace race({{.length = 100}, {.length = 100}});
    std::vector<Player*> players;
    for (const double skill : {0.0, 0.5, 1.0}) {
        players.push_back(&Player::InstantiateAI<FuzzyAI>(*race.core.level, {}));
        static_cast<FuzzyAI&>(*players.back()->playerAI).skill = skill;
        race.core.AddPlayer(*players.back());
    }
    race.core.StartRace();
    Application::Current().RunFor(3);
    for (const Player* player : players) EXPECT_GT(player->distanceTraveled(), 20);  // nobody falls behind
    race.core.Restart();
    Application::Current().RunFor(2);
    // Distance is counted from the start line, so below zero means behind the gate.
    for (const Player* player : players) EXPECT_LT(player->distanceTraveled(), 0);
}

TEST(Drivers, GetAwayOnAMuddySlope) {
    const Application application;
    TestRace race({{.length = 100, .height = 12, .material = TrackMaterial::Mud}, {.length = 100}});
    Player& player = Player::InstantiateAI<FuzzyAI>(*race.core.level, {});
    race.core.AddPlayer(player);
    race.core.StartRace();
    Application::Current().RunFor(1);
    constexpr float x = 150;
    player.physics->Respawn(PhysicsScale::ToPhysics({x, race.core.level->GetCachedElevation(x) + 0.2f}));
    Application::Current().RunFor(8);
    EXPECT_GT(player.distanceTraveled(), 60);
}

TEST(Drivers, SomeKeepTheThrottleOpen) {
    const Application application;
    TestRace race(
        {{.length = 60}, {.kind = TrackObstacle::Kind::Hill, .length = 30, .height = 2}, {.length = 30}});
    Player& player = Player::InstantiateAI<PedalToTheMetalAI>(*race.core.level, {});
    race.core.AddPlayer(player);
    Application::Current().RunFor(0.5);
    EXPECT_LT(player.distanceTraveled(), 0);  // he waits for the gate
    race.core.StartRace();
    Application::Current().RunFor(30);
    EXPECT_TRUE(player.hasCrossedFinishLine);
}
