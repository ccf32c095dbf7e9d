/*
 * Works out what an offer can tell about its contents before it is bought: a reward, or the rarity
 * of a gear bag for a freebie without one.
 */
#include "game/store/OfferContents.h"

#include "engine/data/Localisation.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/LootBoxManager.h"

OfferContents::OfferContents(const StoreManager::StoreOffer& offer)
    : title(Engine::Localisation::Text(offer.nameLocKey)) {
    if (!offer.isFree()) reward = CSVRewardManager::GetReward(offer.rewardKey);
    if (!reward) {
        if (offer.offerType != StoreManager::OfferType::Freebie) return;
        if (const auto box = LootBoxManager::ReceiveNewSpecificLootBox(offer.rewardKey))
            bag = box->rarityEnum;
        return;
    }
    const size_t possible = CSVRewardManager::GetAllRewards(offer.rewardKey)->itemRewards.size();
    // When 1 of 5 possible items came out, chance decides; when 3 of 3 did, the contents are
    // certain.
    isRandom = possible != reward->itemRewards.size();
    hasSeveral = possible > 1;
    // Has to come last, as onlyThing reads reward and isRandom.
    if (const auto thing = onlyThing(); thing && thing->isItem()) title = thing->name();
}

std::optional<Thing> OfferContents::onlyThing() const {
    if (!reward || isRandom) return std::nullopt;
    const auto things = Thing::Of(*reward);
    return things.size() == 1 ? std::optional(things.front()) : std::nullopt;
}
