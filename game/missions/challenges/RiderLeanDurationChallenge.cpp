/*
 * Holds the trick in frames where the rider leans the right way in the right place, and lets go in
 * the first frame after.
 */
#include "game/missions/challenges/RiderLeanDurationChallenge.h"

#include "engine/data/Type.h"

ENGINE_TYPE(RiderLeanDurationChallenge)

void RiderLeanDurationChallenge::OnBeforeTrickDetection(const Frame& frame) {
    const bool isInPlace =
        progressType == ProgressType::Both || frame.isAirborne == (progressType == ProgressType::InAir);
    if (frame.leaning == leanType && isInPlace)
        Hold(frame.deltaTime);
    else if (isPerformingTrick)
        LetGo();
}
