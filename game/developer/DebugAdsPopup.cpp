#include "game/developer/DebugAdsPopup.h"

#include "engine/data/Type.h"
#include "game/services/AdsManager.h"

ENGINE_TYPE(DebugAdsPopup)

void DebugAdsPopup::OnFrame() {
    const AdsManager& ads = AdsManager::instance();
    interstitialText->text = ads.GetInterstitialDebugString();
    rewardedText->text = ads.GetRewardedDebugString();
    infoText->text = ads.GetLevelCompletedInfo();
}
