#pragma once

#include "engine/data/Describe.h"

/// What a player has won in versus, and the tier that he is in for it.
struct TrophyCount {
    int trophies = 0;
    int tier = 0;  ///< from 1

    ENGINE_DESCRIBE(TrophyCount, (), trophies, tier)
};
