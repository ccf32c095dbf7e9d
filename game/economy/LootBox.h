#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Describe.h"
#include "game/economy/BoxRarity.h"

#include <optional>
#include <string>

struct Reward;
namespace CSVLootboxReader {
struct NewLootboxReward;
}

namespace LootBoxManager {

/// A gear bag: a reward that the player has to wait for. All times are by the server's clock.
struct LootBox {
    std::string id;               ///< the same on all devices of the player; empty until he has received it
    std::string internalNameKey;  ///< the key of its kind
    std::string nameLocalizeKey;
    std::string asset3d;
    std::string icon;
    std::string rewardKey;             ///< names what can be in it
    Engine::TimeSpan openDuration;     ///< how long it takes to open
    Engine::TimeSpan dismantleEffect;  ///< how much sooner another bag opens when this one is taken apart
    int instantOpenCost = 0;           ///< in hard currency, before its time has begun
    Engine::DateTime receiveTime;
    Engine::DateTime endTime;  ///< when it opens; never before its time has begun
    BoxRarity rarityEnum{};
    int tier = 0;

    /// Whether its time has begun.
    bool isAssigned() const { return endTime != Engine::DateTime(); }
    /// Until it opens: zero or less when it is ready, all its time when that has not begun, the longest time
    /// there is without the server's time.
    Engine::TimeSpan timeLeft() const;
    bool isReady() const { return isAssigned() && timeLeft() <= Engine::TimeSpan(); }
    /// What can be in it; none when nobody knows.
    const CSVLootboxReader::NewLootboxReward* GetLootboxCSVReward() const;
    /// What is in it; none when nobody knows. As long as it has no id, each call draws anew.
    std::optional<Reward> GetReward() const;

    ENGINE_DESCRIBE(LootBox, (), id, internalNameKey, nameLocalizeKey, asset3d, icon, rewardKey, openDuration,
                    dismantleEffect, instantOpenCost, receiveTime, endTime, rarityEnum, tier)
};

}  // namespace LootBoxManager
