#pragma once

#include "engine/ui/Text.h"
#include "game/menus/Popup.h"

/// Tells developers when the player sees the next poster, and why.
class DebugAdsPopup : public Popup<DebugAdsPopup> {
public:
    Engine::Ref<Engine::Text> interstitialText, rewardedText, infoText;

    void OnFrame() override;

    ENGINE_DESCRIBE(DebugAdsPopup, (Popup), interstitialText, rewardedText, infoText)
};
