#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/services/AdUnit.h"

#include <memory>

/// Decides when the player sees an advertisement between two races, and shows those that he asks for. While
/// one is on the screen nothing is to be heard of the game.
class AdsManager : public Engine::Component {
public:
    /// Whether the player is to see none at all.
    static bool isFreeFromAds() { return false; }

    /// They are loaded only while this holds: in menus that one can follow, not in races.
    bool autoRequest = false;

    /// Nothing is shown before this.
    void Initialize(std::unique_ptr<AdNetwork> newNetwork);

    /// The player leaves a finished race. Go on when the promise has settled, either way: it is also rejected
    /// when no break was due.
    Engine::Promise<> LevelCompleted();

    bool IsRewardedAvailable() const { return rewarded && rewarded->isReady(); }
    /// The one that the main menu offers. Resolved when the player has earned his reward.
    Engine::Promise<> RewardedMainMenu() { return ShowRewardedAndMuteGame("main_menu_reward"); }

    // --- For developers

    Engine::Promise<> DebugShowInterstitial() {
        return ShowInterstitialAndMuteGame("debug_menu_interstitial");
    }
    Engine::Promise<> DebugShowRewarded() { return ShowRewardedAndMuteGame("debug_menu_rewarded"); }
    void DebugAddTimeSinceLastSeenAd(float seconds) { timeSinceLastSeenInterstitialAd += seconds; }
    std::string GetInterstitialDebugString() const;
    std::string GetRewardedDebugString() const;
    std::string GetLevelCompletedInfo() const;

    void OnFrame() override;

private:
    Engine::Promise<> ShowInterstitialAndMuteGame(const std::string& placement);
    Engine::Promise<> ShowRewardedAndMuteGame(const std::string& placement);
    Engine::Promise<> ShowAndMuteGame(AdUnit* unit, const std::string& placement);
    void TakeAway();

    std::unique_ptr<AdNetwork> network;
    std::unique_ptr<AdUnit> interstitial, rewarded;

    int levelCompletedCounter = 0;              ///< in this run
    bool showAdAsSoonAsTimerAllows = false;     ///< one was due before enough time had passed
    float timeSinceLastSeenInterstitialAd = 0;  ///< seconds, as the other times
    float pauseAutoRequestTime = 0;             ///< that the units do not know of yet
    bool isShowing = false;
};
