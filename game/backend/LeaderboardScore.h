#pragma once

#include "game/backend/BasicScore.h"
#include "game/backend/User.h"

namespace ZarvoNet {

/// A row of a leaderboard.
struct LeaderboardScore : BasicScore {
    User user;

    /// The row of the player who is signed in.
    static LeaderboardScore CreateMe(float time) { return {{time}, User::CreateMe()}; }

    ENGINE_DESCRIBE(LeaderboardScore, (BasicScore), user)
};

}  // namespace ZarvoNet
