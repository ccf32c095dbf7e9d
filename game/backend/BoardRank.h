#pragma once

#include "engine/data/Describe.h"

#include <cstdint>
#include <string>

/// The player's place on a board.
struct BoardRank {
    std::string boardId;
    int64_t rank = 0;          ///< from 1; 0 without a time on the board
    int64_t totalPlayers = 0;  ///< who have one

    bool hasRank() const { return rank > 0; }
    /// His place as a part of all players, up to 1; 1 without a rank.
    float normalizedRank() const { return CalcNormalizedRank(rank, totalPlayers); }
    static float CalcNormalizedRank(int64_t rank, int64_t totalPlayers);
    /// The same in per cent, from 1.
    int wholePercent() const;
    /// "8%", or "-" without a rank.
    std::string ToUIPercentString() const;

    ENGINE_DESCRIBE(BoardRank, (), boardId, rank, totalPlayers)
};
