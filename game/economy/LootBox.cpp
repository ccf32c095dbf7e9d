/*
 * Works out how long a gear bag still has to wait and what lies in it.
 */
#include "game/economy/LootBox.h"

#include "game/economy/CSVLootboxReader.h"
#include "game/economy/Draw.h"
#include "game/foundation/TimeUtil.h"

namespace LootBoxManager {

Engine::TimeSpan LootBox::timeLeft() const {
    if (!isAssigned()) return openDuration;
    using namespace Utils::TimeUtil;
    // Without the server's clock the wait counts as endless, so isReady() is false.
    return hasServerTime() ? endTime - serverTime() : Engine::TimeSpan::maximum;
}

const CSVLootboxReader::NewLootboxReward* LootBox::GetLootboxCSVReward() const {
    return CSVLootboxReader::GetLootbox(rewardKey);
}

std::optional<Reward> LootBox::GetReward() const {
    const auto* contents = GetLootboxCSVReward();
    if (!contents) return std::nullopt;
    if (id.empty()) return contents->GetReward(tier);
    // The id seeds the draw, so asking twice gives the same contents, and the shared generator
    // goes on undisturbed.
    return Draw::AlwaysFor(id, [&] { return contents->GetReward(tier); });
}

}  // namespace LootBoxManager
