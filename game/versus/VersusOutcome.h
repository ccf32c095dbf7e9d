#pragma once

#include "game/economy/LootBox.h"
#include "game/services/Analytics.h"

#include <optional>

/// What a decided match means for the player, wherever he learns of it.
struct VersusOutcome {
    int comparison = 0;                          ///< negative when he has won, 0 for a draw
    std::optional<LootBoxManager::LootBox> bag;  ///< what he has won; it waits for his decision
    Analytics::VersusResult report;

    bool hasWon() const { return comparison < 0; }

    /// The outcome of the match in the player's record as it stands. One rule for all screens.
    static int Compare();
    /// Books it: the bag is stored before the record forgets the match, so that it is neither lost nor won
    /// twice. Then the server may forget it too.
    static VersusOutcome Book();
    /// The match is over without a result, as the server does not know it.
    static void Drop();
};
