#pragma once

#include "engine/ui/ScrollView.h"
#include "game/menus/Menu.h"
#include "game/store/StoreOfferHeader.h"
#include "game/store/StoreOfferWidget.h"

#include <functional>

/// The store: all that the player is offered now, in sections side by side.
class StoreMenu : public Menu<StoreMenu> {
public:
    Engine::Ref<Engine::ScrollView> scroller;
    Engine::Ref<Engine::Rectangle> storeOfferRoot;

    using Wish = std::function<bool(const StoreManager::StoreOffer&)>;

    /// The way there from any screen: waits for what the store needs, and opens it. The first offer that is
    /// what the player wants is in view.
    static void Visit(const Wish& wish = {});
    // Ask for the server's time before.
    void Init(const Wish& wish = {});
    void Init(const StoreManager::StoreOffer& scrollToOffer);

    /// The card of an offer, by how much room it wants and whether it is free.
    static std::shared_ptr<Engine::Template> GetStoreOfferTemplate(const StoreManager::StoreOffer& offer);
    /// What the player can get, section after section. Offers that are shown already stay when he has.
    static std::vector<StoreManager::StoreOffer> GetSortedOffers(
        const std::vector<StoreManager::StoreOffer>& shown = {});

    std::string localizedTitle() const override;
    bool showsWallet() const override { return true; }
    void OnEnter() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(StoreMenu, (Menu), scroller, storeOfferRoot)

private:
    void UpdateStore();
    void Fill();
    void ShowRewardToPlayer(const StoreManager::StoreOffer& offer, const StoreManager::Purchase& purchase);

    std::vector<StoreManager::StoreOffer> offers;  ///< as they stand there
    std::vector<Engine::Ref<StoreOfferWidget>> widgets;
    float filledHeight = 0;  ///< of the screen that the cards stand on
    double nextUpdate = 0;
};
