/*
 * Passes frames and events on to an inner challenge while the lap is the right one, then takes
 * over its results in CheckCompletion. With SameLap its progress is mirrored, and it starts afresh
 * on a new lap until it is done. With EveryLap it is reset after a success, and the successes are
 * counted against the laps.
 */
#include "game/missions/challenges/LapChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

ENGINE_TYPE(LapChallenge)

void LapChallenge::OnBeforeTrickDetection(const Frame& frame) {
    if (IsOnRightLap()) trackChallenge->BeforeTrickDetection(frame);
    CheckCompletion();
}

void LapChallenge::AfterTrickDetection(const Frame& frame) {
    if (IsOnRightLap()) trackChallenge->AfterTrickDetection(frame);
    hasFailed |= trackChallenge->hasFailed;
    CheckCompletion();
}

void LapChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (event.kind == CrossFinishLine || event.kind == AbortCurrentRace) return;
    if (IsOnRightLap() || event.kind == FinishTimesCollected || event.kind == FinishRace)
        trackChallenge->Hear(event);
    if (event.kind == FinishRace && isOpen() && goal == Goal::SameLap) trackChallenge->Reset();
    if (event.kind == Lap) BeginLap(event);
    CheckCompletion();
}

void LapChallenge::BeginLap(const MissionEvent& event) {
    totalLaps = event.totalLaps;
    currentLap = event.lap;
    if (currentLap <= 0 || !isOpen()) return;
    if (goal == Goal::SameLap) {
        if (!trackChallenge->isCompleted) trackChallenge->Reset();
        // Keeping both numbers equal makes IsOnRightLap hold, so the inner challenge goes on
        // getting frames in this lap.
        completedLaps = currentLap;
    } else if (!trackChallenge->isCompleted && completedLaps < currentLap) {
        hasFailed = true;
    }
}

void LapChallenge::CheckCompletion() {
    if (!isOpen()) return;
    if (goal == Goal::SameLap) {
        storedProgress = trackChallenge->storedProgress;
        currentProgress = trackChallenge->currentProgress;
        isCompleted = trackChallenge->isCompleted;
        return;
    }
    const auto laps = static_cast<float>(totalLaps);
    storedProgress = static_cast<float>(completedLaps) / laps;
    // With 1 of 3 laps done and the inner challenge half way, this is (0.5 + 1) / 3 = 0.5.
    currentProgress = (trackChallenge->currentProgress + static_cast<float>(completedLaps)) / laps;
    if (trackChallenge->isCompleted && completedLaps <= currentLap) {
        ++completedLaps;
        trackChallenge->Reset();
        isCompleted = completedLaps == totalLaps;
    }
}

void LapChallenge::OnReset() {
    trackChallenge->Reset();
    completedLaps = 0;
}

std::string LapChallenge::GetProgressText(float progress) const {
    return goal == Goal::SameLap ? trackChallenge->GetProgressText(progress)
                                 : ProgressText::OfCount(progress, totalLaps);
}
