#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

/// Clicks twice on everything that there is, as many do who know windows and folders.
class DoubleClicks {
public:
    /// `open` brings the screen, from wherever the last click has led. What a second click does that the
    /// first one was not for, one line for each control. Those that were tried on an earlier screen of the
    /// kind are left out.
    std::vector<std::string> FindFaults(const std::function<void()>& open);

private:
    std::set<std::string> tried;
};
