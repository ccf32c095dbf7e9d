#pragma once

#include "engine/core/Promise.h"
#include "game/economy/BoxRarity.h"
#include "game/economy/LootboxLabel.h"

#include <memory>

/// What can be in the gear bags. A bag has channels, each with its own chance to give one thing; its labels
/// share that among them.
namespace CSVLootboxReader {

struct LootboxChannel {
    std::string place;          ///< where the tables have it
    int channelDropChance = 0;  ///< in percent
    std::vector<std::shared_ptr<const LootboxLabel>> labels;
};

struct NewLootboxReward {
    std::string key;
    std::vector<LootboxChannel> channels;

    /// Draws what a bag of this tier gives; anew at each call.
    Reward GetReward(int tier) const;
    /// What is wrong with it, such as chances that do not add up to 100, each with its place.
    std::vector<std::string> ErrorCheck() const;
};

/// One of the bags that the store gives away.
struct FreeBoxDropRateInfo {
    int typeOfTier = 0;  ///< for GetChosenTier
    LootBoxManager::BoxRarity rarity{};
    double dropChance = 0;  ///< in percent
};

Engine::Promise<> Load(Engine::Component& listener);

const std::vector<NewLootboxReward>& lootboxes();
/// None when there is no such key.
const NewLootboxReward* GetLootbox(std::string_view key);
const std::vector<FreeBoxDropRateInfo>& allFreeBoxDropRates();
/// None when the table has no rows.
const FreeBoxDropRateInfo* GetRandomFreeBoxDropRateInfo();

}  // namespace CSVLootboxReader
