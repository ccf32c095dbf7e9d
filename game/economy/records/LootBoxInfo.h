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

    using LootBox = LootBoxManager::LootBox;

    std::optional<LootBox> currentLootBox;    ///< the one that is opening
    std::optional<LootBox> temporaryLootBox;  ///< a new one that waits for the player's decision
    /// Those that came while these places were taken, such as on two devices at a time. They move up.
    std::vector<LootBox> furtherLootBoxes;
    int currentDismantleCounter = 0;
    Engine::DateTime dismantleResetTime;  ///< by the server's clock; never without a period under way

    /// The most negative time without a period.
    Engine::TimeSpan GetDismantleResetTimeLeft() const;
    int GetDismantlesLeft();

    /// Names the end of a bag, whether it is opened, taken apart or thrown away. The wallet remembers it for
    /// all devices.
    static std::string EndOf(const LootBox& box) { return "gear_bag_" + box.id; }
    /// All bags stay that either device has, and those that have begun to open go on. The later day of taking
    /// apart counts, with the more that were taken apart in it.
    void Join(const LootBoxInfo& one, const LootBoxInfo& other);

    // The caller saves the record.
    /// Gives the bags that there are their places: the one that opens first, and the newest one that has not
    /// begun. Those whose end the wallet knows are left out. False when all was right.
    bool Arrange();
    /// Ends a period that is over.
    void UpdateDismantleCounter();
    /// Counts one; the first one begins a period.
    void AddDismantle();

    ENGINE_DESCRIBE(LootBoxInfo, (IUserData), currentLootBox, temporaryLootBox, currentDismantleCounter,
                    dismantleResetTime, furtherLootBoxes)
};

}  // namespace ZarvoNet::Qrux::UserData
