#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/economy/StoreOffer.h"

/// What stands over a section of the store: its name, and how long its offers last when they end together.
class StoreOfferHeader : public Engine::Component {
public:
    Engine::Ref<Engine::Text> offerTextLabel, offerTimerLabel;
    Engine::Ref<Engine::SceneObject> timerObject;

    void Init(const StoreManager::StoreOffer& firstOffer);
    void OnFrame() override;

    ENGINE_DESCRIBE(StoreOfferHeader, (Engine::Component), offerTextLabel, offerTimerLabel, timerObject)

private:
    StoreManager::StoreOffer storeOffer;
};
