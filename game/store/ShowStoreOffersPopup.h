#pragma once

#include "engine/ui/Rectangle.h"
#include "game/menus/Popup.h"
#include "game/store/StoreOfferWidget.h"

/// Offers outside the store: new ones, or those that give the money that the player lacks.
class ShowStoreOffersPopup : public Popup<ShowStoreOffersPopup> {
public:
    Engine::Ref<Engine::Text> title, description;
    Engine::Ref<Engine::SceneObject> storeOfferRoot;
    Engine::Ref<Engine::Rectangle> panel;

    void InitNewOffer(const std::vector<StoreManager::StoreOffer>& newOffers);
    /// Closes when the player has enough to pay a price. When it is money that he wants to buy, he is not led
    /// to pay with the same money.
    void InitGetCurrencyOffer(const Price& price, const Reward& wanted = {});
    /// Opens with the new offers that nobody has shown yet, if this is a moment to do so.
    static void ShowNewOffers();
    /// As long as somebody keeps one of these, they wait.
    [[nodiscard]] static std::shared_ptr<const void> HoldNewOffers();

    void OnFrame() override;

    ENGINE_DESCRIBE(ShowStoreOffersPopup, (Popup), title, description, storeOfferRoot, panel)

private:
    Price requiredCurrency() const;
    bool IsCurrencyOffer(const StoreManager::StoreOffer& offer) const;
    void Add(const std::vector<StoreManager::StoreOffer>& offers);
    void ShowCurrencyOffers();
    void OnPurchased();

    std::vector<Engine::Ref<StoreOfferWidget>> widgets;
    std::optional<Price> itemPrice;  ///< when money is missing
    Reward wantedReward;             ///< for it
};
