/*
 * Runs two challenges side by side: each frame and nearly every event goes to both, and the pair
 * is checked afterwards, so the check sees what both made of it.
 */
#include "game/missions/challenges/AndChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

ENGINE_TYPE(AndChallenge)

void AndChallenge::OnBeforeTrickDetection(const Frame& frame) {
    challenge1->BeforeTrickDetection(frame);
    challenge2->BeforeTrickDetection(frame);
    CheckCompletion();
}

void AndChallenge::AfterTrickDetection(const Frame& frame) {
    challenge1->AfterTrickDetection(frame);
    challenge2->AfterTrickDetection(frame);
    CheckCompletion();
}

void AndChallenge::Hear(const MissionEvent& event) {
    // The finish stops here: neither part hears it.
    if (event.kind == MissionEvent::Kind::CrossFinishLine) return;
    challenge1->Hear(event);
    challenge2->Hear(event);
    CheckCompletion();
}

// The bar is the mean of what both have stored, so 1 and 0.5 give 0.75. A completed pair is left
// alone.
void AndChallenge::CheckCompletion() {
    if (isCompleted) return;
    currentProgress = (challenge1->storedProgress + challenge2->storedProgress) / 2;
    isCompleted = challenge1->isCompleted && challenge2->isCompleted;
}

void AndChallenge::OnReset() {
    challenge1->Reset();
    challenge2->Reset();
}

std::string AndChallenge::GetProgressText(float progress) const {
    return ProgressText::OfCount(progress, 2);
}
