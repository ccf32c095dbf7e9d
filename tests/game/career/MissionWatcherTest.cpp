/*
 * Lets a driver at full throttle ride a short track and checks that the watcher's reports complete
 * the first challenge of the career track. The detector finds tricks in the physics and tells them
 * to the watcher. The challenges have to be set up before the race, since the result is read from
 * the manager afterwards.
 */
#include "engine/core/Clock.h"
#include "game/career/MissionWatcher.h"
#include "game/missions/MissionManager.h"
#include "game/simulation/TrickDetector.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/economy/SmallTables.h"
#include "tests/game/race/RaceTest.h"

namespace {
class MissionWatcherTest : public EconomyTest {};
}  // namespace

TEST_F(MissionWatcherTest, TellsWhatARacerDoes) {
    ASSERT_EQ(LoadTables(MissionManager::Load), "");
    MissionManager::InitializeCurrentCareerTrackChallenges(
        "zone1-01");  // the first one: no crash up to the finish
    TestRace race{{{.length = 60}}};
    Player& player = race.AddDriver({{0, {.throttle = true}}});
    MissionWatcher watcher(player);
    TrickDetector detector(watcher);
    race.core.StartRace();
    // The limit of 1200 frames ends the loop even if the driver never reaches the finish.
    for (int i = 0; i < 1200 && !player.hasCrossedFinishLine; ++i) {
        application->RunFrame();
        // The detector is called by hand after each frame, with the fixed step as the time that
        // has passed.
        detector.CheckForTricks(*player.physics, player.snapshot, Engine::Clock::fixedStepFloat);
    }
    const auto completed = MissionManager::CalculateCurrentCompletedCareerTrackChallenges();
    ASSERT_EQ(completed.size(), 1u);
    EXPECT_EQ(completed[0]->id, "1_1_1");
}
