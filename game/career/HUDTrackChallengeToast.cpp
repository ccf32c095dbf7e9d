/*
 * Hands the current track's challenges to a set of cards and keeps each card in step with its
 * challenge. ShowTrack gives out the challenges through Init, which resets a card and draws it
 * once; from then on OnFrame moves the shown progress towards the real one, redraws and decides
 * whether the card is up. Two timers and the distance that the bars have moved carry this decision
 * from frame to frame. A card keeps a plain pointer to its challenge, so the challenge must
 * outlive the card's use of it.
 */
#include "game/career/HUDTrackChallengeToast.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/career/CareerMode.h"
#include "game/career/TrackChallengeIcon.h"
#include "game/economy/CareerManager.h"
#include "game/economy/records/Career.h"
#include "game/missions/MissionManager.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Career;

ENGINE_TYPE(HUDTrackChallengeToast)

void HUDTrackChallengeToast::ShowTrack(const SceneObject& cards, const CareerMode& mode, bool isHalted) {
    std::vector<const TrackChallenge*> shown;
    for (const auto& challenge : MissionManager::currentTrack().challenges)
        if (isHalted || !MissionManager::IsCompleted(*challenge)) shown.push_back(&*challenge);
    // Cards are filled in order: with two challenges and three cards, the third card is hidden.
    size_t next = 0;
    const auto fill = [&](HUDTrackChallengeToast& card) {
        if (next < shown.size())
            card.Init(*shown[next++], mode, isHalted);
        else
            card.object().SetActive(false);
    };
    cards.ForEach<HUDTrackChallengeToast>(fill, true);
}

void HUDTrackChallengeToast::Init(const TrackChallenge& challenge, const CareerMode& mode, bool showReward) {
    constexpr double seenBefore = 0.5;  // seconds less than usually, since rivals and their names come there
    trackChallenge = &challenge;
    isBoss = mode.isBoss;
    isSaved = MissionManager::IsCompleted(challenge);
    isRaceStarted = false;
    didFail = challenge.hasFailed;
    // status() takes one off the position, so it must not start below 1.
    currentPlayerPosition = std::max(mode.localPlayerPosition(), 1);
    // The bars begin at the real values, so that they don't slide when the card appears.
    storedProgress = challenge.storedProgress;
    currentProgress = challenge.currentProgress;
    hasMovedBy = 1;  // so that it is read at the start
    // Starting at 0.5, the timer passes the limit of one second after half a second of racing.
    timerLeave = seenBefore;
    timerCompleted = 0;

    ShowTitle();
    icon->texture = TrackChallengeIcon::PictureOf(challenge);
    if (reward) {
        const auto prize = CareerManager::GetChallengeReward(mode.currentPlayingZoneNumber);
        reward->text = showReward && prize && !isCompleted() ? prize->ToStringWithSprites() : "";
    }
    object().SetActive(true);
    ShowProgress();
    ShowStatus(status());
    if (animator) animator->Reset();
    Show();
}

void HUDTrackChallengeToast::ShowTitle() const {
    // The language can change before Init has given the card a challenge.
    if (trackChallenge) title->text = trackChallenge->localizedDescription();
}

void HUDTrackChallengeToast::OnCreate() {
    Localisation::onLanguageChange().Add(*this, [this] { ShowTitle(); });
}

void HUDTrackChallengeToast::Show() {
    if (animator) animator->Set("Show", true);
}

bool HUDTrackChallengeToast::isCompleted() const {
    return isSaved || trackChallenge->isCompleted;
}

HUDTrackChallengeToast::Status HUDTrackChallengeToast::status() const {
    if (!isCompleted()) return trackChallenge->hasFailed ? Status::NotCompleted : Status::Neutral;
    // Positions count from 1 here and from 0 there, so third place is passed as 2. A challenge
    // completed in this race turns green only while the place is good enough; one from an earlier
    // race stays green in any place.
    const bool counts = isSaved || Career::DidWinByPlacement(currentPlayerPosition - 1, isBoss);
    return counts ? Status::InTheGreen : Status::NotCompleted;
}

void HUDTrackChallengeToast::OnFrame() {
    if (!trackChallenge) return;
    constexpr double thresholdLeave = 1, thresholdCompleted = 1.5;  // seconds
    constexpr float thresholdEnter = 0.1f;                          // a hop is not worth a card
    constexpr float percentPerSecond = 1.94f;
    const double seconds = Application::Current().clock.frameTime;
    // Has to be read before the timer grows, since a timer at 0 is what marks the first frame of
    // completion.
    const bool hasJustCompleted = isCompleted() && timerCompleted == 0;
    if (isCompleted()) timerCompleted += seconds;
    if (isRaceStarted) timerLeave += seconds;

    // Moves a bar by a limited step: in a frame of 0.02 seconds by at most 0.0388, so a full bar
    // takes about half a second. Steps back count as movement too. After a failure the bars stand
    // still.
    const auto follow = [&](float& shown, float real) {
        if (trackChallenge->hasFailed || shown == real) return;
        const float before = shown;
        shown = MoveTowards(shown, real, percentPerSecond * static_cast<float>(seconds));
        hasMovedBy += std::abs(shown - before);
        timerLeave = 0;
    };
    follow(storedProgress, trackChallenge->storedProgress);
    follow(currentProgress, trackChallenge->currentProgress);
    const bool hasJustFailed = trackChallenge->hasFailed && !didFail;
    didFail = trackChallenge->hasFailed;
    const bool hasJustEnded = hasJustCompleted || hasJustFailed;  // which is told, however small the step was
    if (trackChallenge->isVerifying() || hasJustEnded) timerLeave = 0;
    if (hasJustEnded) hasMovedBy = 1;
    // Small steps add up only without a quiet second between them: two of 0.06 close together make
    // 0.12 and bring the card, but far apart neither does.
    if (timerLeave > thresholdLeave) hasMovedBy = 0;

    ShowProgress();
    // ShowStatus overwrites the shown status, so the old one is kept to notice the change to
    // green.
    const Status before = shownStatus;
    ShowStatus(status());
    if (!animator) return;
    // Only Init sets timerCompleted back, so 1.5 seconds after completion the card goes and stays
    // away for the rest of the race.
    animator->Set("Show", hasMovedBy > thresholdEnter && timerLeave < thresholdLeave &&
                              timerCompleted < thresholdCompleted);
    if (hasJustFailed) animator->Trigger("Missed");
    if (shownStatus == Status::InTheGreen && before != shownStatus) animator->Trigger("Done");
}

void HUDTrackChallengeToast::ShowProgress() const {
    progressText->text = isCompleted() ? "" : trackChallenge->GetProgressText(currentProgress);
    // Who only has to avoid something has all of it from the start, and can lose it up to the finish.
    const bool canBeLost = storedProgress >= 1 && !isCompleted();
    currentSlider->value = isSaved ? 0 : currentProgress;
    storedSlider->value = isSaved || canBeLost ? 0 : storedProgress;
}

void HUDTrackChallengeToast::ShowStatus(Status status) {
    shownStatus = status;
    // Completion outweighs a failure. When a completed challenge doesn't count because of the
    // place, none of the three nodes shows.
    const bool hasFailed = trackChallenge->hasFailed && !isCompleted();
    checkmarkNode->SetActive(status == Status::InTheGreen);
    failedNode->SetActive(hasFailed);
    openNode->SetActive(!isCompleted() && !hasFailed);
    // The colours are found by the order of the enumerators, so a list that isn't empty needs
    // three of them, or at() throws.
    if (!statusColours.empty())
        for (Graphic* graphic : tinted) graphic->colour = statusColours.at(static_cast<size_t>(status));
}
