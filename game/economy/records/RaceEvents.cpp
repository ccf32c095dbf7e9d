#include "game/economy/records/RaceEvents.h"

#include "engine/data/Service.h"
#include "game/backend/RaceEvent.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Reward.h"
#include "game/economy/Wallet.h"
#include "game/foundation/TimeUtil.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<RaceEvents>();

void RaceEvents::Join(const IUserData& other) {
    for (const auto& [event, claim] : static_cast<const RaceEvents&>(other).claimedEventPrizes)
        if (!HasClaimedPrizes(event)) claimedEventPrizes[event] = claim;
}

void RaceEvents::ClaimPrizes(const RaceEvent& raceEvent, int64_t playerRank) {
    const auto prizes = raceEvent.GetPrizesForRank(playerRank);
    if (prizes.empty()) return;
    Wallet& wallet = Engine::Service<Wallet>();
    ClaimedEventPrize claim{
        .rank = playerRank,
        .timeWhenClaimed = Utils::TimeUtil::ToServerMillis(Utils::TimeUtil::serverTime())};
    const std::string source = "event_reward_" + std::to_string(raceEvent.id);
    wallet.Once(source, [&] {
        for (const auto& prize : prizes) {
            const Reward reward = CreateReward(prize);
            claim.rewards += reward.ToString();
            wallet.EarnReward(reward, source);
        }
    });
    auto& mine = UserDataManager::Get<RaceEvents>();
    mine.data.claimedEventPrizes[raceEvent.id] = claim;
    // The prizes are safe before it is written that the player has them.
    wallet.Save().Finally([&mine] { mine.Save(); });
}

}  // namespace ZarvoNet::Qrux::UserData
