/*
 * Lets the waiting time of a trick run only after a landing: AirTime clears hasLanded, which
 * canVerify reads, and AirTimeCompleted sets it.
 */
#include "game/missions/challenges/LandedTrickChallenge.h"

void LandedTrickChallenge::Hear(const MissionEvent& event) {
    if (event.kind == MissionEvent::Kind::AirTime) {
        hasLanded = false;
        isPerformingTrick = true;
    } else if (event.kind == MissionEvent::Kind::AirTimeCompleted) {
        hasLanded = true;
    }
}

void LandedTrickChallenge::OnVerifySuccess() {
    TrackChallenge::OnVerifySuccess();
    isPerformingTrick = false;
}
