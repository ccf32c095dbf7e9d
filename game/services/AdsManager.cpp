/*
 * Shows advertisements between races or on request, and pauses the sound while one is up.
 * LevelCompleted counts finished races and asks whether enough time has passed; it and the
 * rewarded calls end in ShowAndMuteGame, which shows a unit and undoes the pause when its promise
 * settles. OnFrame keeps the times and lets the units load. Initialize has to come first, as there
 * are no units before it.
 */
#include "game/services/AdsManager.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "game/services/GameABTests.h"

using namespace Engine;

void AdsManager::Initialize(std::unique_ptr<AdNetwork> newNetwork) {
    network = std::move(newNetwork);
    interstitial = std::make_unique<AdUnit>(*this, *network, "interstitial", false);
    rewarded = std::make_unique<AdUnit>(*this, *network, "rewarded", true);
    autoRequest = true;
}

// With 3 before the first and 2 before the others, races 3, 5 and 7 are due. One that is due too
// early sets showAdAsSoonAsTimerAllows; later calls then skip the counter and ask only for the
// time.
Promise<> AdsManager::LevelCompleted() {
    if (isFreeFromAds()) return Promise<>::Resolved();
    const auto gap = static_cast<float>(GameABTests::ads.minSecondsBetweenAds.Get());
    const bool isTime = timeSinceLastSeenInterstitialAd >= gap;
    if (!showAdAsSoonAsTimerAllows) {
        const int first = GameABTests::ads.levelsCompletedBeforeFirstAd.Get();
        const int others = GameABTests::ads.levelsCompletedBeforeAllOtherAds.Get();  // 0 for no others
        const int since = ++levelCompletedCounter - first;
        if (since < 0) return Promise<>::Resolved();
        // others is tested first, since a remainder by 0 is undefined.
        if (since > 0 && (others <= 0 || since % others != 0)) return Promise<>::Rejected("No break is due");
    }
    showAdAsSoonAsTimerAllows = !isTime;
    return isTime ? ShowInterstitialAndMuteGame("level_complete") : Promise<>::Resolved();
}

Promise<> AdsManager::ShowInterstitialAndMuteGame(const std::string& placement) {
    // Only one that was closed restarts the time; after a failure it runs on.
    return ShowAndMuteGame(interstitial.get(), placement).Then(*this, [this] {
        timeSinceLastSeenInterstitialAd = 0;
    });
}

Promise<> AdsManager::ShowRewardedAndMuteGame(const std::string& placement) {
    return ShowAndMuteGame(rewarded.get(), placement);
}

Promise<> AdsManager::ShowAndMuteGame(AdUnit* unit, const std::string& placement) {
    if (!unit || !unit->isReady()) return Promise<>::Rejected("There is nothing to show yet");
    TakeAway();
    Promise<> closed = unit->Show(placement);
    isShowing = true;
    Service<AudioOutput>().SetPaused(true);
    closed.Finally(*this, [this] {
        isShowing = false;
        Service<AudioOutput>().SetPaused(false);
    });
    return closed;
}

void AdsManager::TakeAway() {
    if (!isShowing) return;
    // isShowing does not tell which unit it is, so both are told.
    interstitial->GiveUp();
    rewarded->GiveUp();
    network->Hide();
}

void AdsManager::OnFrame() {
    const Clock& clock = Application::Current().clock;
    timeSinceLastSeenInterstitialAd += static_cast<float>(clock.unscaledFrameTime);
    pauseAutoRequestTime += static_cast<float>(clock.frameTime);
    if (!autoRequest || !network) return;
    // Time spent with autoRequest off is handed over in one go: 90 seconds of racing give about
    // Update(90).
    const float seconds = std::exchange(pauseAutoRequestTime, 0);
    interstitial->Update(seconds);
    rewarded->Update(seconds);
}

std::string AdsManager::GetInterstitialDebugString() const {
    return interstitial ? interstitial->GetDebugString() + "\n" : "";
}

std::string AdsManager::GetRewardedDebugString() const {
    return rewarded ? rewarded->GetDebugString() + "\n" : "";
}

std::string AdsManager::GetLevelCompletedInfo() const {
    return Format(
        "LevelsBeforeFirst: {0}\nleveBeforeAllOther: {1}\nlevelCompletedCounter: {2}\n"
        "timeSinceLastSeenAd: {3}\nsecondsBetweenAds: {4}\nshowAdAsSoonAsTimerAllows: {5}",
        GameABTests::ads.levelsCompletedBeforeFirstAd.Get(),
        GameABTests::ads.levelsCompletedBeforeAllOtherAds.Get(), levelCompletedCounter,
        static_cast<int>(timeSinceLastSeenInterstitialAd), GameABTests::ads.minSecondsBetweenAds.Get(),
        showAdAsSoonAsTimerAllows);
}
