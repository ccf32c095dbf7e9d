#pragma once

#include "game/economy/BoxRarity.h"
#include "game/economy/Reward.h"
#include "game/economy/StoreOffer.h"
#include "game/showroom/Thing.h"

#include <optional>
#include <string>
#include <vector>

/// What an offer of the store says about what is in it, before anybody has bought it.
struct OfferContents {
    OfferContents() = default;
    explicit OfferContents(const StoreManager::StoreOffer& offer);

    std::string title;             ///< the name of the only thing in it, else that of the offer
    std::optional<Reward> reward;  ///< when chance decides, an example; none for a gear bag
    LootBoxManager::BoxRarity bag = LootBoxManager::BoxRarity::Rare;
    bool isRandom = false;
    bool hasSeveral = true;  ///< things that can come out of it

    /// None when there are several, or when chance decides which one it is.
    std::optional<Thing> onlyThing() const;
};
