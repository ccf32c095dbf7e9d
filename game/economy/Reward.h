#pragma once

#include "engine/data/OrderedMap.h"

#include <string>
#include <string_view>

namespace ZarvoNet::API::Qrux {
struct EventPrize;
}

/// What a race, a gear bag, an offer, a goal or a prize gives.
struct Reward {
    Engine::OrderedMap<std::string, int> itemRewards;  ///< how many of each item, by its id
    int soft = 0;
    int hard = 0;
    int xp = 0;

    Reward() = default;
    Reward(int softCurrency, int hardCurrency, int experience)
        : soft(softCurrency), hard(hardCurrency), xp(experience) {}
    /// Reads "soft=100&xp=20&engine_a&decal_b=2". An amount that is no number raises an Engine::FormatError.
    static Reward Parse(std::string_view rewardString);

    bool isEmpty() const { return soft == 0 && hard == 0 && xp == 0 && itemRewards.empty(); }
    void AddItem(std::string_view id, int amount);
    void SubtractItem(std::string_view id, int amount);
    /// An item, or "soft", "hard" or "xp" in any case.
    void AddReward(std::string_view id, int amount);

    Reward operator+(const Reward& other) const;
    /// Amounts may become negative; items do not.
    Reward operator-(const Reward& other) const;
    /// Scales the amounts, to the nearest whole number, but not the items.
    Reward operator*(float factor) const;

    /// What the player gets instead of an item that he already has.
    static int GetSoftCurrencyForDuplicate(std::string_view itemId);

    // For rich text, each amount behind the picture of what it is.
    std::string ToStringWithSpritesSoft() const;
    std::string ToStringWithSpritesHard() const;
    std::string ToStringWithSpritesXp() const;
    /// All in one line, with the items that a reward key among them can give.
    std::string ToStringWithSprites() const;
    /// The title of a store offer that gives this.
    std::string GetStoreTitle(std::string_view rewardKey, std::string_view nameLocKey) const;

    /// For logs and reports.
    std::string ToString() const;
};

inline Reward operator*(float factor, const Reward& reward) {
    return reward * factor;
}

/// What a prize of a race event gives. An amount that is no number gives nothing.
Reward CreateReward(const ZarvoNet::API::Qrux::EventPrize& prize);
