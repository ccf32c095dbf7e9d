#include "game/race/GameInput.h"

#include "game/race/PlayerInput.h"

void GameInput::UpdateBoundInput(const PlayerInput& input) {
    if (!isInputOn()) return;
    SetThrottle(pressed.throttle || input.throttle.isPressed());
    SetBrake(pressed.brake || input.brake.isPressed());
    SetLeanLeft(pressed.leanLeft || input.leanLeft.isPressed());
    SetLeanRight(pressed.leanRight || input.leanRight.isPressed());
    SetRestart(isRestartWanted || input.restart.isNewInStep());
    SetPause(isPauseWanted || input.pause.isNewInStep());
}
