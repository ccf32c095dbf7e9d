#pragma once

#include "engine/input/Devices.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

/// Presses everything that there is twice, with a finger and with a controller, as many do who know windows
/// and folders.
class DoubleClicks {
public:
    /// `open` brings the screen, from wherever the last click has led. What a second click does that the
    /// first one was not for, one line for each control. Those that were tried on an earlier screen of the
    /// kind are left out.
    std::vector<std::string> FindFaults(const std::function<void()>& open);

private:
    std::vector<std::string> FindFaults(const std::function<void()>& open, Engine::Device device);

    std::map<Engine::Device, std::set<std::string>> tried;
};
