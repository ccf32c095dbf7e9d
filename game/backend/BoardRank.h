#pragma once

#include "engine/data/Describe.h"

#include <cstdint>
#include <string>

/// The player's place on a board.
struct BoardRank {
    std::string boardId;
    int64_t rank = 0;          ///< from 1; 0 without a time on the board
    int64_t totalPlayers = 0;  ///< who have one

    ENGINE_DESCRIBE(BoardRank, (), boardId, rank, totalPlayers)
};
