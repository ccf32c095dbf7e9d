/*
 * Checks that a restored race clock goes on in both its times, and that Reset brings them back to
 * 0.
 */
#include "engine/core/Application.h"
#include "game/simulation/Chronos.h"
#include "game/simulation/RaceClock.h"

#include <gtest/gtest.h>

TEST(RaceClockTest, KeepsRealTimeThroughAPause) {
    Engine::Application application;
    application.clock.Advance(7);
    Chronos::UpdateTime();
    RaceClock clock;
    clock.Restore(12.5f, 20);
    clock.IncreasePausableTime(Engine::Clock::fixedStepFloat);
    application.clock.Advance(10);
    Chronos::UpdateTime();
    clock.UpdateUnstoppableTime();
    // 12.5 + 1/60; the 10 s that passed in Chronos count only for unstoppableTime, 20 + 10 = 30.
    EXPECT_FLOAT_EQ(clock.pausableTime, 12.516667f);
    EXPECT_FLOAT_EQ(clock.unstoppableTime, 30);
    clock.Reset();
    clock.UpdateUnstoppableTime();
    EXPECT_EQ(clock.pausableTime, 0);
    EXPECT_EQ(clock.unstoppableTime, 0);
}
