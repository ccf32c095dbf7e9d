#pragma once

#include "game/simulation/PhysicsInput.h"

class PlayerInput;

/// What the player may do at the moment. The race session grants it.
struct PlayerPermissions {
    bool allowPlayerInput = true;
    bool allowPlayerToThrottle = true;  ///< without it the bike is held back
};

/// What the player wants of his racer and of the race. The race mode owns it; the race buttons, the keys and
/// the controllers write it in every fixed step. What is forbidden when it is pressed is dropped.
class GameInput {
public:
    /// Without them everything is allowed.
    const PlayerPermissions* permissions = nullptr;
    /// The first press of the throttle has the bike drive by itself; each later one holds it back.
    bool hasAutoThrottle = false;

    bool isInputOn() const { return !permissions || permissions->allowPlayerInput; }
    bool allowPlayerToThrottle() const { return !permissions || permissions->allowPlayerToThrottle; }

    const PhysicsInput& controls() const { return pressed; }
    bool restart() const { return isRestartWanted; }
    bool pause() const { return isPauseWanted; }
    /// The player wants to begin the race.
    bool startRace() const { return pressed.throttle || pressed.go; }
    /// He wants to drive, whether or not he may.
    bool wantsToDrive() const { return isDrivingWanted; }

    void SetThrottle(bool isPressed) { pressed.throttle = Drive(isPressed); }
    void SetGo(bool isPressed) {
        pressed.go = Drive(isPressed);
        drivesByItself |= pressed.go;
    }
    void SetBrake(bool isPressed) { pressed.brake = isPressed && isInputOn(); }
    void SetLeanLeft(bool isPressed) { pressed.leanLeft = isPressed && isInputOn(); }
    void SetLeanRight(bool isPressed) { pressed.leanRight = isPressed && isInputOn(); }
    void SetRestart(bool isWanted) { isRestartWanted = isWanted && isInputOn(); }
    void SetPause(bool isWanted) { isPauseWanted = isWanted && isInputOn(); }

    /// Lets go of everything that drives the bike.
    void ClearRaceButtons() {
        pressed = {};
        isDrivingWanted = false;
    }
    /// The bike would drive by itself, but nobody has told it to go since it stood still.
    bool isGoAwaited() const { return hasAutoThrottle && !drivesByItself; }
    /// The bike stands still again, at the gate or after a fall.
    void OnRespawn() { drivesByItself = isStartHeld = false; }
    /// Adds what the player does on the keyboard and on controllers.
    void UpdateBoundInput(const PlayerInput& input);

private:
    bool Drive(bool isPressed) {
        isDrivingWanted |= isPressed;
        return isPressed && allowPlayerToThrottle();
    }

    void PressBoundThrottle(bool isPressed);

    PhysicsInput pressed;
    bool drivesByItself = false;
    bool isStartHeld = false;  ///< the press that made it do so lasts on
    bool isDrivingWanted = false;
    bool isRestartWanted = false;
    bool isPauseWanted = false;
};
