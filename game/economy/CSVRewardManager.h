#pragma once

#include "engine/core/Promise.h"
#include "engine/data/OrderedMap.h"
#include "game/economy/Reward.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What races, challenges, goals and offers give: the reward tables, by their keys. A reward has channels,
/// each with its own chance to give something. Its labels share that something among them, and the item
/// groups of a label do so again; which item of a group it is, each with the same chance, comes last.
namespace CSVRewardManager {

struct ItemGroup {
    std::string name;
    std::vector<std::string> items;  ///< one that is there more often comes more often
};

// Chances are percentages.
struct Label {
    struct ItemGroupTuple {
        const ItemGroup* itemGroup = nullptr;
        int amount = 0;  ///< of the item that is drawn
        double dropChance = 0;
    };

    std::string name;
    std::string place;  ///< where the tables have it
    double dropChance = 0;
    std::vector<ItemGroupTuple> itemGroupTuples;
};

struct Channel {
    std::string name;
    std::string place;  ///< where the tables have it
    double dropChance = 0;
    std::vector<Label> labels;
};

struct CSVReward {
    std::string name;  ///< its key
    std::vector<Channel> channels;

    Reward Roll() const;
    /// All that can be drawn, each with its amount.
    std::vector<std::pair<std::string, int>> AllItems() const;
};

Engine::Promise<> Load(Engine::Component& listener);
const std::vector<std::string>& itemGroupFileNames();
const std::vector<std::string>& rewardFileNames();

const Engine::OrderedMap<std::string, CSVReward>& csvRewards();
/// None when there is no such key. Keys are in lower case.
const CSVReward* GetCsvReward(std::string_view rewardKey);
/// Rolls anew at each call: who shows a reward and pays it later keeps it. None for an unknown key.
std::optional<Reward> GetReward(std::string_view rewardKey);
/// Everything that a reward can give, all together. None for an unknown key, which is logged.
std::optional<Reward> GetAllRewards(std::string_view rewardKey);

/// By item, in percent.
using DropChances = Engine::OrderedMap<std::string, double>;
/// For each channel what it can give. None for an unknown key, which is logged.
std::optional<std::vector<DropChances>> GetDropChances(std::string_view rewardKey);
std::string GetDropChancesToString(std::string_view rewardKey);

/// The labels and item groups whose chances do not add up to 100, each with its place.
std::vector<std::string> ErrorCheck();

}  // namespace CSVRewardManager
