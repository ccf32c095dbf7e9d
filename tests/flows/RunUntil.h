#pragma once

#include "engine/core/Application.h"

#include <gtest/gtest.h>

constexpr double patience = 90;  ///< seconds: for a race, or the server

/// Lets the program run until something is so, and then to the end of its animation. The test fails when
/// that takes longer than some seconds of the program's time.
void RunUntil(const auto& condition, double longest = 20, double rest = 1) {
    Engine::Application& application = Engine::Application::Current();
    const double end = application.clock.unscaledTime + longest;
    while (!condition() && application.clock.unscaledTime < end) application.RunFrame();
    ASSERT_TRUE(condition());
    application.RunFor(rest);
}
