/*
 * Turns time into progress: subclasses call Hold while the trick goes on and LetGo when it ends.
 * LetGo either starts the waiting time through Verify or falls back through StartAgain. A crash
 * falls back too, and the finish line commits at once.
 */
#include "game/missions/challenges/HeldTrickChallenge.h"

#include "game/missions/challenges/ProgressText.h"

#include <algorithm>

void HeldTrickChallenge::Hear(const MissionEvent& event) {
    if (!isOpen()) return;
    if (event.kind == MissionEvent::Kind::Crash) {
        isPerformingTrick = false;
        StopVerifying();
        StartAgain();
    } else if (event.kind == MissionEvent::Kind::CrossFinishLine) {
        Commit();
    }
}

void HeldTrickChallenge::Hold(float deltaTime) {
    if (isCompleted) return;
    isPerformingTrick = true;
    heldTime += std::max(deltaTime, 0.0f);
    RestartSafetyTime();
    currentProgress = std::min(heldTime / duration, 1.0f);
}

void HeldTrickChallenge::LetGo() {
    if (isCompleted) return;
    isPerformingTrick = false;
    if (isAccumulating || heldTime >= duration)
        Verify();
    else
        StartAgain();
}

void HeldTrickChallenge::StartAgain() {
    if (!isAccumulating) storedProgress = 0;
    currentProgress = storedProgress;
    // With 4 seconds asked for and 0.5 stored, accumulating goes on from 2 seconds held; otherwise
    // it goes on from 0.
    heldTime = storedProgress * duration;
}

std::string HeldTrickChallenge::GetProgressText(float progress) const {
    return ProgressText::OfSeconds(progress, duration);
}

std::vector<std::string> HeldTrickChallenge::parameters() const {
    return {ProgressText::Seconds(duration)};
}
