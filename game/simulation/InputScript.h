#pragma once

#include "game/simulation/PhysicsInput.h"

#include <string>
#include <string_view>
#include <vector>

/// What somebody presses during a ride, step by step. In a file each line has a step and the keys that are
/// held from then on: t for throttle, b for brake, l and r for leaning left and right, g for go, - for none.
class InputScript {
public:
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
