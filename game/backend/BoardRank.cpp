/*
 * Turns a place on a board into a share of its players and into a percentage for display. Without
 * a rank the share is 1, the worst there is.
 */
#include "game/backend/BoardRank.h"

#include "game/foundation/NumberUtil.h"

#include <algorithm>
#include <cmath>

float BoardRank::CalcNormalizedRank(int64_t rank, int64_t totalPlayers) {
    if (rank < 1 || totalPlayers < 1) return 1;
    return static_cast<float>(static_cast<double>(rank) / static_cast<double>(totalPlayers));
}

int BoardRank::wholePercent() const {
    // Rounds up, so place 3 of 40 is 7.5 and shows 8, and place 1 of 1000 is 0.1 and shows 1,
    // never 0.
    return static_cast<int>(std::clamp(std::ceil(normalizedRank() * 100), 1.0f, 100.0f));
}

std::string BoardRank::ToUIPercentString() const {
    return rank < 1 || totalPlayers < 1 ? "-" : Utils::NumberUtil::FormatPercent(wholePercent());
}
