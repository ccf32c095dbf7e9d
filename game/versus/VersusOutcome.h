#pragma once

#include "game/economy/LootBox.h"
#include "game/services/Analytics.h"

#include <optional>

class VersusMatch;

/// What a decided match means for the player, wherever he learns of it.
struct VersusOutcome {
    int comparison = 0;                          ///< negative when he has won, 0 for a draw
    std::optional<LootBoxManager::LootBox> bag;  ///< what he has won; it waits for his decision
    Analytics::VersusResult report;

    bool hasWon() const { return comparison < 0; }

    /// Books a match: the bag is stored before the record forgets it, so that it is neither lost nor won
    /// twice. Then the server may forget it too. Another device of the player may have booked it before.
    static VersusOutcome Book(const VersusMatch& match);
    /// The match is over without a result, as the server does not know it.
    static void Drop(const VersusMatch& match);
};
