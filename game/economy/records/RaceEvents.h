#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/IUserData.h"
#include "game/economy/Reward.h"

#include <cstdint>
#include <string>

struct RaceEvent;

namespace ZarvoNet::Qrux::UserData {

/// The prizes of race events that the player has fetched.
struct RaceEvents : IUserData {
    struct ClaimedEventPrize {
        int64_t rank = 0;             ///< where he ended, from 1
        std::string rewards;          ///< what he got, for people to read
        int64_t timeWhenClaimed = 0;  ///< by the server's clock, in milliseconds since 1970 UTC

        ENGINE_DESCRIBE(ClaimedEventPrize, (), rank, rewards, timeWhenClaimed)
    };

    Engine::OrderedMap<int64_t, ClaimedEventPrize> claimedEventPrizes;  ///< by the event's id

    bool HasClaimedPrizes(int64_t raceEventId) const { return claimedEventPrizes.contains(raceEventId); }
    /// What either device has fetched is fetched. The wallet pays it once.
    void Join(const RaceEvents& one, const RaceEvents& other);

    /// Gives the player the prizes for a rank, with money in place of what he has already, and keeps a note
    /// of it in his own record. Returns what he got. The caller asks HasClaimedPrizes first.
    static Reward ClaimPrizes(const RaceEvent& raceEvent, int64_t playerRank);

    ENGINE_DESCRIBE(RaceEvents, (IUserData), claimedEventPrizes)
};

}  // namespace ZarvoNet::Qrux::UserData
