#include "game/economy/LootBox.h"

#include "game/economy/CSVLootboxReader.h"

namespace LootBoxManager {

const CSVLootboxReader::NewLootboxReward* LootBox::GetLootboxCSVReward() const {
    return CSVLootboxReader::GetLootbox(rewardKey);
}

std::optional<Reward> LootBox::GetReward() const {
    const auto* contents = GetLootboxCSVReward();
    return contents ? std::optional(contents->GetReward(tier)) : std::nullopt;
}

}  // namespace LootBoxManager
