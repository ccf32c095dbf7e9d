/*
 * Counts how often an inner challenge is completed in one race. CheckCompletion notes a
 * completion, resets the inner challenge so that it can be done again, and works out the progress
 * from the count. It runs after trick detection and at the finish line.
 */
#include "game/missions/challenges/RepeatChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

#include <algorithm>

ENGINE_TYPE(RepeatChallenge)

void RepeatChallenge::AfterTrickDetection(const Frame& frame) {
    trackChallenge->AfterTrickDetection(frame);
    CheckCompletion();
}

void RepeatChallenge::Hear(const MissionEvent& event) {
    if (event.kind == MissionEvent::Kind::AbortCurrentRace) return;
    trackChallenge->Hear(event);
    // The inner challenge may commit on this event, so a completion has to be counted here too.
    if (event.kind == MissionEvent::Kind::CrossFinishLine) CheckCompletion();
}

void RepeatChallenge::CheckCompletion() {
    if (!isOpen()) return;
    const auto share = [this](float times) {
        return std::clamp(times / static_cast<float>(amount), 0.0f, 1.0f);
    };
    hasFailed = trackChallenge->hasFailed;
    if (trackChallenge->isCompleted) {
        ++counter;
        trackChallenge->Reset();
    }
    // With amount 4, two completions and the inner challenge half way, this is (0.5 + 2) / 4 =
    // 0.625.
    currentProgress = share(trackChallenge->currentProgress + static_cast<float>(counter));
    storedProgress = share(static_cast<float>(counter));
    isCompleted = counter >= amount;
}

void RepeatChallenge::OnReset() {
    counter = 0;
    trackChallenge->Reset();
}

std::string RepeatChallenge::GetProgressText(float progress) const {
    return ProgressText::OfCount(progress, amount);
}
