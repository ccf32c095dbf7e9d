#pragma once

#include "game/backend/IUserData.h"
#include "game/economy/LootBox.h"

#include <optional>
#include <string>
#include <vector>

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
    /// The ids of the latest ones that he has no more, the newest last.
    std::vector<std::string> goneLootBoxes;

    /// The most negative time without a period.
    Engine::TimeSpan GetDismantleResetTimeLeft() const;
    int GetDismantlesLeft();

    bool IsGone(const LootBoxManager::LootBox& box) const;
    /// The bags that either device has and neither has opened or given away stay, as long as there is a
    /// place.
    void Join(const IUserData& other) override;

    // The caller saves the record.
    /// Empties a place.
    void Remove(std::optional<LootBoxManager::LootBox>& box);
    /// Ends a period that is over.
    void UpdateDismantleCounter();
    /// Counts one; the first one begins a period.
    void AddDismantle();

    ENGINE_DESCRIBE(LootBoxInfo, (IUserData), currentLootBox, temporaryLootBox, currentDismantleCounter,
                    dismantleResetTime, goneLootBoxes)

private:
    void AddGone(const std::string& id);
};

}  // namespace ZarvoNet::Qrux::UserData
