#pragma once

#include "game/backend/User.h"

namespace ZarvoNet {

/// A row of a leaderboard.
struct LeaderboardScore {
    float time = 0;  ///< in seconds
    User user;

    ENGINE_DESCRIBE(LeaderboardScore, (), time, user)
};

}  // namespace ZarvoNet
