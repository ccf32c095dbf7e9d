/*
 * Watches which wheels touch the ground and fails on a forbidden touch while the racer is inside a
 * given stretch. In each frame OnBeforeTrickDetection has to run before OnInsideBounds, which
 * judges by the contact just worked out.
 */
#include "game/missions/challenges/AvoidGroundChallenge.h"

#include "engine/data/Type.h"

ENGINE_TYPE(AvoidGroundChallenge)

bool AvoidGroundChallenge::Touches(const Frame& frame) const {
    const bool front = !frame.isFrontWheelInAir, rear = !frame.isRearWheelInAir;
    switch (failCondition) {
        case FailCondition::AnyWheelTouch:
            return front || rear;
        case FailCondition::BothWheelsTouch:
            return front && rear;
        case FailCondition::FrontWheelTouch:
            return front;
        default:
            return rear;
    }
}

void AvoidGroundChallenge::OnBeforeTrickDetection(const Frame& frame) {
    // A crash counts as a touch, whichever wheels are in the air.
    isTouchingGround = frame.isCrashing || Touches(frame);
    isPerformingTrick = isOpen() && (isInsideBounds || !isTouchingGround);
    // Cleared only after the line above has used last frame's value; OnInsideBounds sets it again
    // if the racer is still there.
    isInsideBounds = false;
}

void AvoidGroundChallenge::OnInsideBounds() {
    if (!isOpen()) return;
    isInsideBounds = true;
    isPerformingTrick = !isTouchingGround;
    currentProgress = isTouchingGround ? 0 : 1;
    hasFailed = isTouchingGround;
}

void AvoidGroundChallenge::Hear(const MissionEvent& event) {
    if (event.kind == MissionEvent::Kind::CrossFinishLine && !hasFailed) SetCompleted();
}
