#pragma once

#include "game/simulation/PhysicsInput.h"

#include <string>
#include <string_view>
#include <vector>

/// What somebody presses during a ride, step by step.
class InputScript {
public:
    /// What stands in a file, for those who write one.
    static constexpr std::string_view format =
        "a line such as \"90 tl\" has a step, 60 in a second, and the keys held from then on:\n"
        "                  t throttle, b brake, l and r lean left and right, g go, - none";

    /// Raises an Engine::FormatError that begins with the file's name and the line.
    InputScript(std::string_view text, const std::string& fileName);

    const PhysicsInput& At(int step) const;

private:
    struct Entry {
        int fromStep;
        PhysicsInput input;
    };
    std::vector<Entry> entries;
};
