#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/economy/StoreManager.h"
#include "game/store/RewardsWidget.h"

/// An offer in the main menu, which leads to it in the store.
class StoreOfferMainMenu : public Engine::Component {
public:
    Engine::Ref<RewardsWidget> rewardsWidget;
    Engine::Ref<Engine::Text> titleText, infoText, ribbonText;
    Engine::Ref<Engine::SceneObject> infoTextParent, ribbon;

    void Initialize(const StoreManager::StoreOffer& newOffer);
    /// Whether its time has come to an end while it was shown.
    bool isOver() const;

    void OnCreate() override;
    void OnFrame() override;
    void OnClickOffer();

    ENGINE_DESCRIBE(StoreOfferMainMenu, (Engine::Component), rewardsWidget, titleText, infoText, ribbonText,
                    infoTextParent, ribbon, OnClickOffer)

private:
    void WriteTexts();

    std::optional<StoreManager::StoreOffer> offer;
};
