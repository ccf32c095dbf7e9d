/*
 * Checks the rules of a race while it runs: when it starts, what its clock counts, what a restart
 * puts back, and what remains when a racer or the whole race goes away. Most tests share a fixture
 * with a short flat track and drive it by pressing keys and running frames. The last one builds
 * races of its own and removes racers from inside the callbacks that report a crash or a finish.
 */
#include "engine/bodies/RigidBody.h"
#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/input/Keys.h"
#include "game/levels/StartLine.h"
#include "game/race/RaceCamera.h"
#include "tests/game/race/RaceTest.h"

using namespace Engine;

namespace {

// The order of the members matters: the application is built first and destroyed last, so the race
// has it for its whole life, and the reference to the core is bound once the race exists.
struct GameCoreTest : testing::Test {
    Application application;
    TestRace race{{{.length = 60}}};
    GameCore& core = race.core;
};

int CountBodies() {
    int count = 0;
    ForEachInScenes<RigidBody>([&](RigidBody&) { ++count; }, true);
    return count;
}

}  // namespace

TEST_F(GameCoreTest, TheFirstThrottleStartsTheRace) {
    Player& player = race.AddPlayer();
    application.RunFor(0.5);
    const float start = player.distanceTraveled();
    // The key stays down from here on. Once throttling is allowed, the same press starts the race
    // within a single frame.
    core.permissions.allowPlayerToThrottle = false;
    Keys::Press(Key::Up);
    application.RunFor(0.5);
    EXPECT_FALSE(core.hasRaceStarted);
    EXPECT_NEAR(player.distanceTraveled(), start, 0.01f);

    core.permissions.allowPlayerToThrottle = true;
    application.RunFrame();
    EXPECT_TRUE(core.hasRaceStarted);
    EXPECT_TRUE(core.level->startLine().isOpen());
    // The clock still reads 0 in the frame that opens the gate, which is why it reads 1 after one
    // more second.
    EXPECT_EQ(core.raceClock.pausableTime, 0);
    application.RunFor(1);
    EXPECT_NEAR(core.raceClock.pausableTime, 1, 1e-4f);
    EXPECT_GT(player.distanceTraveled(), start + 1);

    core.isPaused = true;
    application.RunFor(1);
    EXPECT_NEAR(core.raceClock.pausableTime, 1, 1e-4f);
    core.isPaused = false;

    // A key still held would start the race again right after the restart.
    Keys::Release(Key::Up);
    application.RunFrame();
    core.Restart();
    application.RunFor(0.5);
    EXPECT_FALSE(core.hasRaceStarted);
    EXPECT_FALSE(core.level->startLine().isOpen());
    EXPECT_EQ(player.raceTime, 0);
    EXPECT_NEAR(player.distanceTraveled(), start, 0.01f);
}

TEST_F(GameCoreTest, ARacerLeavesNothingBehind) {
    race.AddPlayer();
    const int before = CountBodies();
    Player& second = race.AddPlayer();
    EXPECT_GT(CountBodies(), before);
    application.RunFrame();
    core.RemovePlayer(second);
    EXPECT_EQ(CountBodies(), before);
    EXPECT_EQ(core.players().size(), 1u);
    application.RunFor(0.1);
    EXPECT_EQ(core.level->startLine().FindGate(core.players().front()->object()),
              &core.level->startLine().gates()[4])
        << "who is alone stands in the middle";
}

TEST_F(GameCoreTest, ARaceThatCannotBeRiddenIsRemoved) {
    LevelData data;
    data.trackData.points.clear();
    // The declarators are evaluated from left to right: the first reference is taken before the
    // new mode is created, and is empty afterwards because its mode is gone.
    const Ref<WatchedMode> earlier = race.mode, mode = GameMode::Create<WatchedMode>();
    EXPECT_FALSE(earlier) << "a new race of a kind takes the place of the one before";
    const auto loaded = mode->LoadLevel(std::move(data));
    application.RunFrame();
    EXPECT_TRUE(loaded.isRejected());
    EXPECT_FALSE(mode);
}

// A mode in which those who fall are out, or which ends with the first one in the finish.
TEST_F(GameCoreTest, WhoHearsOfACrashOrAFinishMayRemoveTheRacerOrTheRace) {
    int errors = 0;
    Log::SetCallback([&](const Log::Entry&) { ++errors; });
    for (const bool isCrash : {true, false})
        for (const bool endsRace : {true, false}) {
            TestRace next{{{.length = 60}}};
            if (isCrash) next.AddBeam(130);
            std::vector<Ref<Player>> drivers;
            for (int i = 0; i < 3; ++i) drivers.emplace_back(next.AddDriver({{0, {.throttle = true}}}));
            const auto react = [&](Player& player) {
                // The three drivers share the reaction, but the first one alone triggers a
                // removal.
                if (&player != drivers.front()) return;
                endsRace ? next.mode.Unload() : next.mode.RemovePlayer(player);
            };
            if (isCrash)
                drivers.front()->onCrash.Add([&] { react(*drivers.front()); });
            else
                next.mode.whenFinished = react;
            next.core.StartRace();
            for (int i = 0; i < 1200 && drivers.front(); ++i) application.RunFrame();
            EXPECT_FALSE(drivers.front());
            EXPECT_EQ(!drivers.back(), endsRace);
            if (endsRace) continue;
            // Removing a racer in the middle of a step must not make the loop over the racers skip
            // a neighbour, so the other two have to show exactly the same time.
            EXPECT_EQ(drivers[1]->timeSinceRespawn, drivers[2]->timeSinceRespawn) << "nobody loses a step";
            next.mode.Unload();
        }
    // The callback holds a reference to the local counter, so it is taken away before the counter
    // goes out of scope.
    Log::SetCallback({});
    EXPECT_EQ(errors, 0);
}
