#pragma once

#include "game/backend/BoardRank.h"
#include "game/services/Analytics.h"

#include <vector>

/// The player's places on the boards of everybody, of his nation and of his region.
struct EventRanks {
    BoardRank global, national, regional;

    /// Reads those of one track from a list that has so many boards of each track. What the list lacks stays
    /// empty.
    static EventRanks Read(const std::vector<BoardRank>& ranks, size_t track, size_t boardsPerTrack) {
        const auto at = [&](size_t board) {
            const size_t index = track * boardsPerTrack + board;
            return board < boardsPerTrack && index < ranks.size() ? ranks[index] : BoardRank();
        };
        return {at(0), at(1), at(2)};
    }
    /// The same for a list of one track.
    static EventRanks Read(const std::vector<BoardRank>& ranks) { return Read(ranks, 0, ranks.size()); }

    Analytics::Ranks forAnalytics() const { return {global.rank, national.rank, regional.rank}; }
};
