/*
 * Leads the racer through a list of challenges in which only the current link gets frames and
 * ordinary events. After each of them CheckCompletion moves to the next link, completes the chain
 * or starts it over. As the link can change between the two frame hooks, the second may already go
 * to the next one.
 */
#include "game/missions/challenges/ChainChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

#include <algorithm>

ENGINE_TYPE(ChainChallenge)

void ChainChallenge::OnBeforeTrickDetection(const Frame& frame) {
    isTouchingGround = !frame.isFrontWheelInAir && !frame.isRearWheelInAir;
    currentChallenge().BeforeTrickDetection(frame);
    CheckCompletion();
}

void ChainChallenge::AfterTrickDetection(const Frame& frame) {
    currentChallenge().AfterTrickDetection(frame);
    CheckCompletion();
}

void ChainChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (event.kind == CrossFinishLine) return;
    // A crash undoes every link, so it resets the chain instead of being passed to the current
    // one.
    if (event.kind == Crash) {
        if (!isOpen()) return;
        Reset();
    } else if (event.kind == AbortCurrentRace) {
        for (const auto& challenge : challenges) challenge->Hear(event);
    } else {
        currentChallenge().Hear(event);
    }
    CheckCompletion();
}

void ChainChallenge::OnInsideBounds() {
    currentChallenge().OnInsideBounds();
    CheckCompletion();
}

void ChainChallenge::CheckCompletion() {
    if (!isOpen()) return;
    const TrackChallenge& link = currentChallenge();
    // The first link shows from a quarter on, so that not every hop moves the bar.
    constexpr float shown = 0.25f;
    // A first link at 0.4 gives 0.15 / 0.75 = 0.2, which in a chain of two moves the bar to 0.1.
    const float progress = currentChallengeIndex > 0
                               ? link.currentProgress
                               : std::clamp(link.currentProgress - shown, 0.0f, 1.0f) / (1 - shown);
    currentProgress =
        (progress + static_cast<float>(currentChallengeIndex)) / static_cast<float>(challenges.size());
    hasFailed = link.hasFailed;
    if (hasFailed) return;
    if (link.isPerformingTrick) isPerformingTrick = hasCurrentChallengeStarted = true;

    const bool isDone = link.isCompleted || link.currentProgress >= 1;
    if (!isLastChallenge()) {
        // Full progress is enough to move on here, without waiting for the link to be completed.
        if (isDone) {
            ++currentChallengeIndex;
            // Until the next link's trick begins, only touching down with both wheels breaks the
            // chain.
            hasCurrentChallengeStarted = false;
        } else if (hasCurrentChallengeStarted ? !link.isPerformingTrick : isTouchingGround) {
            Reset();
        }
    } else if (link.isCompleted || (isTouchingGround && isDone)) {
        storedProgress = 1;
        isCompleted = true;
    } else if (isTouchingGround || (hasCurrentChallengeStarted && !link.isPerformingTrick)) {
        Reset();
    }
}

void ChainChallenge::OnReset() {
    for (const auto& challenge : challenges) challenge->Reset();
    currentChallengeIndex = 0;
    hasCurrentChallengeStarted = false;
}

std::string ChainChallenge::GetProgressText(float progress) const {
    return ProgressText::OfCount(progress, static_cast<int>(challenges.size()));
}
