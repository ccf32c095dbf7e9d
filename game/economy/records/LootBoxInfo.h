#pragma once

#include "game/backend/IUserData.h"
#include "game/economy/LootBox.h"

#include <optional>

namespace ZarvoNet::Qrux::UserData {

/// The player's gear bags, and how many he may still take apart today.
struct LootBoxInfo : IUserData {
    static constexpr int dismantlesPerPeriod = 5;
    static inline const Engine::TimeSpan dismantlePeriod = Engine::TimeSpan::Hours(24);

    std::optional<LootBoxManager::LootBox> currentLootBox;  ///< the one that is opening
    std::optional<LootBoxManager::LootBox>
        temporaryLootBox;  ///< a new one that waits for the player's decision
    int currentDismantleCounter = 0;
    Engine::DateTime dismantleResetTime;  ///< by the server's clock; never without a period under way

    /// The most negative time without a period.
    Engine::TimeSpan GetDismantleResetTimeLeft() const;
    int GetDismantlesLeft();

    // The caller saves the record.
    /// Ends a period that is over.
    void UpdateDismantleCounter();
    /// Counts one; the first one begins a period.
    void AddDismantle();

    ENGINE_DESCRIBE(LootBoxInfo, (IUserData), currentLootBox, temporaryLootBox, currentDismantleCounter,
                    dismantleResetTime)
};

}  // namespace ZarvoNet::Qrux::UserData
