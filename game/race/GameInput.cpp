/*
 * Joins keys and controllers to what the race buttons have already written, so that either can
 * press a control.
 */
#include "game/race/GameInput.h"

#include "game/race/PlayerInput.h"

void GameInput::UpdateBoundInput(const PlayerInput& input) {
    if (!isInputOn()) return;
    PressBoundThrottle(input.throttle.isPressed());
    SetBrake(pressed.brake || input.brake.isPressed());
    SetLeanLeft(pressed.leanLeft || input.leanLeft.isPressed());
    SetLeanRight(pressed.leanRight || input.leanRight.isPressed());
    SetRestart(isRestartWanted || input.restart.isNewInStep());
    SetPause(isPauseWanted || input.pause.isNewInStep());
}

void GameInput::PressBoundThrottle(bool isPressed) {
    isStartHeld &= isPressed;
    // The first press sets go and counts as held; only after its release does another press pass
    // as throttle. While throttling is forbidden, drivesByItself stays false and the next step
    // tries again.
    if (hasAutoThrottle && isPressed && !drivesByItself) {
        SetGo(true);
        isStartHeld = drivesByItself;
    }
    const bool isMeant = isPressed && (!hasAutoThrottle || (drivesByItself && !isStartHeld));
    SetThrottle(pressed.throttle || isMeant);
}
