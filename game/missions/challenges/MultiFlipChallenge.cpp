/*
 * Counts flips towards an unbroken row. Hear raises the count as events come in, and
 * AfterTrickDetection watches the time from a landing: a flip in time stops the clock, else the
 * row starts over. Once the row is full Verify is called, and its waiting time runs only while
 * hasLanded is true.
 */
#include "game/missions/challenges/MultiFlipChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

#include <algorithm>

ENGINE_TYPE(MultiFlipChallenge)

void MultiFlipChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (!isOpen()) return;
    LandedTrickChallenge::Hear(event);
    switch (event.kind) {
        case AirTimeCompleted:
            hasLanded = true;
            return;
        case BackflipCompleted:
            // Either accepts both directions; a flip in the wrong direction is ignored and does
            // not break the row.
            if (state != State::Frontflips) Count();
            return;
        case FrontflipCompleted:
            if (state != State::Backflips) Count();
            return;
        case Crash:
            return Reset();
        default:
            return;
    }
}

void MultiFlipChallenge::Count() {
    hasStarted = true;
    isFailing = false;
    amountCompleted = std::min(amountCompleted + 1, consecutiveAmount);
    currentProgress = static_cast<float>(amountCompleted) / static_cast<float>(consecutiveAmount);
    if (amountCompleted == consecutiveAmount) Verify();
}

void MultiFlipChallenge::AfterTrickDetection(const Frame& frame) {
    constexpr float failDuration = 1;  // seconds
    // Holds in the first check after a landing with a counted flip. A jump without one leaves a
    // running failTimer alone.
    if (hasStarted && hasLanded) {
        hasStarted = false;
        if (amountCompleted == consecutiveAmount) {
            Verify();
        } else if (!isFailing) {
            isFailing = true;
            failTimer = 0;
        }
    }
    if (isFailing) {
        failTimer += frame.deltaTime;
        if (failTimer >= failDuration) Reset();
    } else if (hasLanded && !isVerifying()) {
        isPerformingTrick = false;
    }
}

void MultiFlipChallenge::OnReset() {
    amountCompleted = 0;
    isFailing = hasStarted = false;
}

std::string MultiFlipChallenge::GetProgressText(float progress) const {
    return ProgressText::OfCount(progress, consecutiveAmount);
}
