/*
 * Checks that pausable time grows by the steps given to it while unstoppable time follows the
 * application's clock, and that a reset clears both.
 */
#include "engine/core/Application.h"
#include "game/race/RaceClock.h"

#include <gtest/gtest.h>

TEST(RaceClockTest, KeepsRealTimeThroughAPause) {
    Engine::Application application;
    application.clock.Advance(7);
    RaceClock clock;
    clock.Restore(12.5f, 20);
    clock.IncreasePausableTime(Engine::Clock::fixedStepFloat);
    application.clock.Advance(10);
    clock.UpdateUnstoppableTime();
    EXPECT_FLOAT_EQ(clock.pausableTime, 12.516667f);
    // The application's clock went from 7 to 17 since the restore, and these 10 are added to the
    // restored 20.
    EXPECT_FLOAT_EQ(clock.unstoppableTime, 30);
    clock.Reset();
    clock.UpdateUnstoppableTime();
    EXPECT_EQ(clock.pausableTime, 0);
    EXPECT_EQ(clock.unstoppableTime, 0);
}
