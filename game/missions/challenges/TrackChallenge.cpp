/*
 * Carries a challenge from a trick to kept progress. Verify starts a timer, BeforeTrickDetection
 * adds up frame time while canVerify allows it, and after one second OnVerifySuccess stores the
 * current progress. Commit skips the wait, and Reset clears the state for a new race.
 */
#include "game/missions/challenges/TrackChallenge.h"

#include "engine/data/Localisation.h"

namespace {
constexpr float safetyDuration = 1;  // seconds
}

void TrackChallenge::Reset() {
    storedProgress = currentProgress = 0;
    isCompleted = hasFailed = false;
    isVerifyingTrick = isPerformingTrick = false;
    safetyTimer = 0;
    OnReset();
}

void TrackChallenge::SetCompleted() {
    isVerifyingTrick = isPerformingTrick = hasFailed = false;
    isCompleted = true;
    OnSetCompleted();
}

void TrackChallenge::BeforeTrickDetection(const Frame& frame) {
    // Runs first, so that a trick held in this frame can set the timer back before it is tested.
    OnBeforeTrickDetection(frame);
    if (isCompleted || !isVerifyingTrick || !canVerify()) return;
    safetyTimer += frame.deltaTime;
    if (safetyTimer < safetyDuration) return;
    isVerifyingTrick = false;
    safetyTimer = 0;
    OnVerifySuccess();
}

void TrackChallenge::OnVerifySuccess() {
    storedProgress = currentProgress;
    isCompleted = storedProgress >= 1;
}

void TrackChallenge::Verify() {
    // A repeated call must not set the timer back, or the second would begin anew.
    if (isVerifyingTrick) return;
    safetyTimer = 0;
    isVerifyingTrick = true;
}

void TrackChallenge::Commit() {
    safetyTimer = 0;
    isVerifyingTrick = isPerformingTrick = false;
    storedProgress = currentProgress;
    if (storedProgress >= 1) SetCompleted();
}

std::string TrackChallenge::localizedDescription() const {
    Engine::Localisation::Parameters values;
    for (const std::string& value : parameters()) values.emplace_back(std::to_string(values.size()), value);
    return Engine::Localisation::Text(descriptionLocalizationKey, values);
}
