/*
 * Raises SIGINT and SIGTERM, each in a child process that has captured a screen, and expects the
 * signal itself to end the child, not an ordinary exit.
 */
#include "engine/core/Application.h"
#include "engine/draw/Screen.h"

#include <csignal>

#include <gtest/gtest.h>

using namespace Engine;

TEST(ScreenDeathTest, AProgramWithoutAWindowEndsWhenItIsTold) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // the graphics driver has threads
    for (const int signal : {SIGINT, SIGTERM}) {
        const auto draw = [signal] {
            const Application application;
            Screen::Capture();
            std::raise(signal);
        };
        EXPECT_EXIT(draw(), testing::KilledBySignal(signal), "");
    }
}
