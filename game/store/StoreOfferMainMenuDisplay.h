#pragma once

#include "game/store/StoreOfferMainMenu.h"

/// Shows some of the store's offers in the main menu, two at a time.
class StoreOfferMainMenuDisplay : public Engine::Component {
public:
    Engine::Ref<StoreOfferMainMenu> firstOffer, secondOffer;

    void OnCreate() override;
    void OnFrame() override;
    void UpdateOffers();

    ENGINE_DESCRIBE(StoreOfferMainMenuDisplay, (Engine::Component), firstOffer, secondOffer)

private:
    size_t firstOfferIndex = 0;
    double nextUpdate = 0;
};
