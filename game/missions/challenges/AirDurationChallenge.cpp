/*
 * Adds up the airborne seconds reported by events and turns them into progress towards a limit
 * that is either to be reached or to be stayed under. The frame hook sets the crash and respawn
 * flags that Fly and Land read, so both judge an event by the frame seen last. Landing and
 * crashing decide how much of the time stays, and the finish line completes the kind that had to
 * stay under.
 */
#include "game/missions/challenges/AirDurationChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

#include <algorithm>

ENGINE_TYPE(AirDurationChallenge)

void AirDurationChallenge::OnBeforeTrickDetection(const Frame& frame) {
    constexpr float respawnDuration = 0.5f;  // seconds in which the bike is still being put down
    hasCrashed = frame.isCrashing;
    hasJustRespawned = frame.timeSinceRespawn < respawnDuration;
}

void AirDurationChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (!isOpen()) return;
    switch (event.kind) {
        case AirTime:
            return Fly(event.seconds);
        case AirTimeCompleted:
            return Land();
        case Crash:
            return Fall();
        case CrossFinishLine:
            Commit();
            if (isAvoidType()) SetCompleted();
            return;
        default:
            return;
    }
}

void AirDurationChallenge::Fly(float seconds) {
    if (hasCrashed) return;
    isPerformingTrick = true;
    // The jump still counts as a trick right after a respawn, but its seconds do not.
    if (hasJustRespawned) return;
    timer = std::min(timer + seconds, duration);
    currentProgress = progress();
    hasFailed = isAvoidType() && timer >= duration;
}

void AirDurationChallenge::Land() {
    isPerformingTrick = false;
    if (hasCrashed || hasJustRespawned) return;
    if (!isAvoidType() && (scope == Scope::Total || timer >= duration)) return Verify();
    // With a duration of 3, a jump of 2 seconds is forgotten here, while one of 3 has gone to
    // Verify above.
    if (scope == Scope::Current) timer = 0;
    storedProgress = currentProgress = progress();
}

void AirDurationChallenge::Fall() {
    isPerformingTrick = false;
    StopVerifying();
    // Time since the last stored progress is lost when seconds add up towards a goal: with a
    // duration of 10, 0.4 stored and the timer at 7, it goes back to 4. Time to be avoided over
    // the whole race is kept.
    if (scope == Scope::Current)
        timer = 0;
    else if (!isAvoidType())
        timer = storedProgress * duration;
    storedProgress = currentProgress = progress();
}

void AirDurationChallenge::OnSetCompleted() {
    // The bar keeps showing the seconds that were used up.
    if (isAvoidType() && scope == Scope::Total) return;
    timer = isAvoidType() ? 0 : duration;
    storedProgress = currentProgress = progress();
}

float AirDurationChallenge::progress() const {
    return std::clamp(timer / duration, 0.0f, 1.0f);
}

std::string AirDurationChallenge::GetProgressText(float progress) const {
    return ProgressText::OfSeconds(progress, duration);
}

std::vector<std::string> AirDurationChallenge::parameters() const {
    return {ProgressText::Seconds(duration)};
}
