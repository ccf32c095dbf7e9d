/*
 * Copies three reports from AdsManager into the popup's texts on every frame, so that what
 * developers read keeps up with changes.
 */
#include "game/developer/DebugAdsPopup.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/services/AdsManager.h"

ENGINE_TYPE(DebugAdsPopup)

void DebugAdsPopup::OnFrame() {
    const AdsManager& ads = Engine::Service<AdsManager>();
    interstitialText->text = ads.GetInterstitialDebugString();
    rewardedText->text = ads.GetRewardedDebugString();
    infoText->text = ads.GetLevelCompletedInfo();
}
