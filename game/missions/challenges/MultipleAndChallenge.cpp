/*
 * Bundles several challenges and passes frames and events on to all of them, except for
 * CrossFinishLine. CheckCompletion then works out the shared progress as an average, takes over a
 * failure from any of them and completes when all are completed. Once that has happened, it
 * changes nothing more until Reset.
 */
#include "game/missions/challenges/MultipleAndChallenge.h"

#include "engine/data/Format.h"
#include "engine/data/Type.h"

#include <algorithm>

ENGINE_TYPE(MultipleAndChallenge)

void MultipleAndChallenge::OnBeforeTrickDetection(const Frame& frame) {
    for (const auto& challenge : challenges) challenge->BeforeTrickDetection(frame);
    CheckCompletion();
}

void MultipleAndChallenge::AfterTrickDetection(const Frame& frame) {
    for (const auto& challenge : challenges) challenge->AfterTrickDetection(frame);
    CheckCompletion();
}

void MultipleAndChallenge::Hear(const MissionEvent& event) {
    // If this were passed on, a held trick among them would commit its unverified progress at
    // once.
    if (event.kind == MissionEvent::Kind::CrossFinishLine) return;
    for (const auto& challenge : challenges) challenge->Hear(event);
    CheckCompletion();
}

void MultipleAndChallenge::CheckCompletion() {
    if (!isOpen()) return;
    storedProgress = currentProgress = 0;
    for (const auto& challenge : challenges) {
        storedProgress += challenge->storedProgress / static_cast<float>(challenges.size());
        // Of four challenges, one done and one half done give 0.25 + 0.125 = 0.375.
        currentProgress += challenge->currentProgress / static_cast<float>(challenges.size());
        hasFailed |= challenge->hasFailed;
    }
    // Counts the completed challenges instead of testing the sum, since rounded shares such as
    // thirds may not add up to exactly 1.
    isCompleted = !hasFailed && completedChallenges() == static_cast<int>(challenges.size());
}

int MultipleAndChallenge::completedChallenges() const {
    return static_cast<int>(
        std::ranges::count(challenges, true, [](const auto& one) { return one->isCompleted; }));
}

void MultipleAndChallenge::OnReset() {
    for (const auto& challenge : challenges) challenge->Reset();
}

std::string MultipleAndChallenge::GetProgressText(float /*progress*/) const {
    return Engine::Format("{0}/{1}", completedChallenges(), static_cast<int>(challenges.size()));
}
