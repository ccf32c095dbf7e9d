/*
 * Gives out the prizes of a race event by the player's rank: gathers the rewards, records the
 * claim under the event's id, then pays the wallet.
 */
#include "game/backend/records/RaceEvents.h"

#include "game/backend/UserDataManager.h"
#include "game/backend/Wallet.h"
#include "game/economy/RaceEvent.h"
#include "game/economy/Reward.h"
#include "game/foundation/TimeUtil.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<RaceEvents>();

void RaceEvents::ClaimPrizes(const RaceEvent& raceEvent, int64_t playerRank) {
    std::vector<Reward> rewards;
    ClaimedEventPrize claim{
        .rank = playerRank,
        .timeWhenClaimed = Utils::TimeUtil::ToServerMillis(Utils::TimeUtil::serverTime())};
    for (const auto& prize : raceEvent.parsedEventPrizes) {
        // Prizes add up: with limits of 1, 10 and 100, rank 5 earns the second and the third. A
        // rank of 0 or less earns none.
        if (playerRank <= 0 || prize.positionMax < playerRank) continue;
        rewards.push_back(prize.CreateReward());
        claim.rewards += rewards.back().ToString();
    }
    // Without a prize, no claim is recorded either.
    if (rewards.empty()) return;

    auto& mine = UserDataManager::Get<RaceEvents>();
    mine.data.claimedEventPrizes[raceEvent.id] = claim;
    mine.Save();
    Wallet& wallet = Wallet::instance();
    for (const Reward& reward : rewards)
        wallet.EarnReward(reward, "event_reward_" + std::to_string(raceEvent.id));
    wallet.Save();
}

}  // namespace ZarvoNet::Qrux::UserData
