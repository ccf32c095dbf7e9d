#pragma once

#include "engine/core/Application.h"

#include <algorithm>
#include <optional>

/// The time that a player has for all his runs of a match. It goes on through pauses, restarts and menus.
class ChallengeClock {
public:
    int seconds = 0;  ///< in all

    void Start(double secondsAgo = 0) { start = now() - secondsAgo; }
    double used() const { return start ? std::max(now() - *start, 0.0) : 0; }
    double left() const { return std::max(seconds - used(), 0.0); }

private:
    static double now() { return Engine::Application::Current().clock.realTime(); }

    std::optional<double> start;
};
