#include "game/economy/LootBox.h"

#include "game/economy/CSVLootboxReader.h"
#include "game/economy/Draw.h"

namespace LootBoxManager {

const CSVLootboxReader::NewLootboxReward* LootBox::GetLootboxCSVReward() const {
    return CSVLootboxReader::GetLootbox(rewardKey);
}

std::optional<Reward> LootBox::GetReward() const {
    const auto* contents = GetLootboxCSVReward();
    if (!contents) return std::nullopt;
    if (id.empty()) return contents->GetReward(tier);
    return Draw::AlwaysFor(id, [&] { return contents->GetReward(tier); });
}

}  // namespace LootBoxManager
