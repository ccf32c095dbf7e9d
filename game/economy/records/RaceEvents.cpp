/*
 * Pays out the prizes of a race event through the wallet and notes the claim in the player's own
 * record. The payment goes by a name made from the event's id, so it is the same name on each
 * device, and Join can merge claims without paying anything.
 */
#include "game/economy/records/RaceEvents.h"

#include "engine/data/Service.h"
#include "game/backend/RaceEvent.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Prizes.h"
#include "game/economy/Wallet.h"
#include "game/foundation/TimeUtil.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<RaceEvents>();

void RaceEvents::Join(const RaceEvents& one, const RaceEvents& other) {
    // An entry that is here already stays, so where both sides have a claim for an event, the
    // first side's is kept.
    for (const RaceEvents* side : {&one, &other})
        for (const auto& [event, claim] : side->claimedEventPrizes)
            if (!HasClaimedPrizes(event)) claimedEventPrizes[event] = claim;
}

Reward RaceEvents::ClaimPrizes(const RaceEvent& raceEvent, int64_t playerRank) {
    const auto prizes = raceEvent.GetPrizesForRank(playerRank);
    Reward won;
    // A rank without prizes leaves no claim behind.
    if (prizes.empty()) return won;
    for (const auto& prize : prizes) won = won + CreateReward(prize);
    Wallet& wallet = Engine::Service<Wallet>();
    ClaimedEventPrize claim{
        .rank = playerRank,
        .timeWhenClaimed = Utils::TimeUtil::ToServerMillis(Utils::TimeUtil::serverTime())};
    // This comes before the note and the payment, so that both tell of the same reward.
    won = Prizes::WithoutDuplicates(won);
    claim.rewards = won.ToString();
    const std::string source = "event_reward_" + std::to_string(raceEvent.id);
    wallet.Once(source, [&] { wallet.EarnReward(won, source); });
    auto& mine = UserDataManager::Get<RaceEvents>();
    mine.data.claimedEventPrizes[raceEvent.id] = claim;
    wallet.Save();
    mine.Save();
    return won;
}

}  // namespace ZarvoNet::Qrux::UserData
