#pragma once

#include "engine/core/Application.h"

#include <functional>
#include <stdexcept>
#include <string>

/// Lets the program run until something is so. Raises a std::runtime_error when that takes longer than so
/// many seconds of the program's time.
inline void WaitFor(const std::string& what, const std::function<bool()>& condition, double longest = 30) {
    Engine::Application& application = Engine::Application::Current();
    const double end = application.clock.unscaledTime + longest;
    while (!condition()) {
        if (application.clock.unscaledTime > end) throw std::runtime_error("Waited in vain for " + what);
        application.RunFrame();
    }
}
