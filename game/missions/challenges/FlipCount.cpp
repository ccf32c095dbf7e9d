/*
 * Adds flips up to a cap for each kind and gives the share done.
 */
#include "game/missions/challenges/FlipCount.h"

#include <algorithm>

float FlipCount::progress() const {
    return static_cast<float>(backflips + frontflips) / static_cast<float>(total());
}

bool FlipCount::AddBackflip() {
    if (state == State::Frontflips) return false;
    // Still returns true at the cap, since the kind was right.
    backflips = std::min(backflips + 1, amount);
    return true;
}

bool FlipCount::AddFrontflip() {
    if (state == State::Backflips) return false;
    frontflips = std::min(frontflips + 1, state == State::Both ? amount2 : amount);
    return true;
}
