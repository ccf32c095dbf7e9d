#pragma once

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Format.h"

/// Tells developers how long something took: the time since the stopwatch was made.
class DebugStopwatch {
public:
    static inline Engine::PerRun<bool> isReporting;  ///< else nobody reads it

    void Reset() { time = Engine::Application::Current().clock.realTime(); }
    /// Writes a message to the log. {0} stands for the time, {1} and so on for the parameters.
    template <class... Parameters>
    void Report(std::string_view message, const Parameters&... parameters) const {
        if (!*isReporting) return;
        const double elapsed = Engine::Application::Current().clock.realTime() - time;
        Engine::Log::Info(Engine::Format(message, Engine::Format("{0:F4} seconds", elapsed), parameters...));
    }

private:
    double time = Engine::Application::Current().clock.realTime();
};
