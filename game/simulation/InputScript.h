#pragma once

#include "game/simulation/PhysicsInput.h"

#include <string>
#include <string_view>
#include <vector>

/// What somebody presses during a ride, step by step.
class InputScript {
public:
    /// What stands in a file, for those who write one: its lines, and the keys.
    static constexpr std::string_view format =
        "a line such as \"90 tl\" has a step, 60 in a second, and the keys held from then on:";
    static std::string keys();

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
