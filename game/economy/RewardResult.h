#pragma once

#include "game/economy/BoxRarity.h"

#include <string>
#include <vector>

/// What the player got out of a reward, in the order in which he got it.
struct RewardResult {
    /// The id of an entry for experience.
    static constexpr const char* experienceId = "xp_item";

    struct ItemResult {
        std::string id;
        bool isDuplicate = false;       ///< he had it before
        int duplicateSoftCurrency = 0;  ///< and got this instead
        int experience = 0;
    };
    std::vector<ItemResult> items;
    LootBoxManager::BoxRarity boxRarity{};  ///< of the gear bag that the reward came out of

    void AddItem(std::string id, bool isDuplicate, int duplicateSoftCurrency) {
        items.push_back({std::move(id), isDuplicate, duplicateSoftCurrency});
    }
};
