#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Text.h"
#include "game/economy/StoreManager.h"
#include "game/showroom/StatComparison.h"
#include "game/store/OfferContents.h"
#include "game/store/RewardsWidget.h"

/// An offer as a card, with its price on a button.
class StoreOfferWidget : public Engine::Component {
public:
    Engine::Ref<RewardsWidget> rewardsWidget;
    Engine::Ref<StatComparison> statComparison;
    Engine::Ref<Engine::Text> titleText, badgeText, kindText, timerText, ribbonText, infoText, buttonText;
    Engine::Ref<Engine::Text> extraText;  ///< only on large cards
    Engine::Ref<Engine::SceneObject> badge, ribbon, info;
    Engine::Ref<Engine::SceneObject> kind;  ///< which part of the bike it is
    /// How long it lasts; for those that each have an end of their own.
    Engine::Ref<Engine::SceneObject> timer;
    Engine::Ref<Engine::Button> offerButton, viewButton;
    Engine::Ref<Engine::Slab> offerFace;
    /// After something was bought or taken.
    Engine::Event<const StoreManager::Purchase&> onPurchaseComplete;

    void Initialize(const StoreManager::StoreOffer& newOffer);
    /// Shows the offer as a picture of what it has given. Nothing can be bought.
    void InitializeGraphicsOnly(const StoreManager::StoreOffer& newOffer, const Reward& reward);
    const StoreManager::StoreOffer& offer() const { return storeOffer; }
    /// Whether its time has come to an end while it was shown.
    bool isOver() const;
    /// Compares what is offered with what is on the bike now.
    void UpdateStats();

    void OnClickBuy();
    void OnClickView();
    void OnFrame() override;

    ENGINE_DESCRIBE(StoreOfferWidget, (Engine::Component), rewardsWidget, statComparison, titleText,
                    badgeText, kindText, timerText, ribbonText, infoText, buttonText, extraText, badge,
                    ribbon, info, kind, timer, offerButton, viewButton, offerFace, OnClickBuy, OnClickView)

private:
    void ShowContents();
    void ShowKind(const Thing& thing);
    void ShowBadge(std::string text, const Engine::Colour& ground);
    void MoveFromStats() const;
    void MakeRoom() const;
    void UpdateState();
    void ReportPurchase() const;

    StoreManager::StoreOffer storeOffer;
    OfferContents contents;
    bool isGraphicsOnly = false;
    double nextUpdate = 0;
};
