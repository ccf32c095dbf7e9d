#pragma once

#include "engine/data/Describe.h"

#include <cstdint>

/// How many flips are asked for, of which kind, and how many of them are done.
struct FlipCount {
    enum class State : int32_t { Backflips, Frontflips, Either, Both };
    BOOST_DESCRIBE_NESTED_ENUM(State, Backflips, Frontflips, Either, Both)

    State state{};
    int amount = 1;
    int amount2 = 0;  ///< of frontflips, when both are asked for
    int backflips = 0;
    int frontflips = 0;

    int total() const { return state == State::Both ? amount + amount2 : amount; }
    float progress() const;
    /// False for one of the other kind. There are never more than asked for.
    bool AddBackflip();
    bool AddFrontflip();
};
