/*
 * Fails on a crash and completes at the finish line if there was none; in between, each frame of
 * an open attempt puts the bar at its starting value.
 */
#include "game/missions/challenges/AvoidCrashChallenge.h"

#include "engine/data/Type.h"

ENGINE_TYPE(AvoidCrashChallenge)

void AvoidCrashChallenge::OnBeforeTrickDetection(const Frame& /*frame*/) {
    if (!isOpen()) return;
    isPerformingTrick = true;
    currentProgress = startWithFullProgressBar ? 1 : 0;
}

void AvoidCrashChallenge::Hear(const MissionEvent& event) {
    if (event.kind == MissionEvent::Kind::Crash) {
        hasFailed = true;
        storedProgress = currentProgress = 0;
    } else if (event.kind == MissionEvent::Kind::CrossFinishLine && !hasFailed) {
        SetCompleted();
    }
}
