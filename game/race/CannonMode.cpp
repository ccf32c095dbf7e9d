/*
 * Runs a mode in which the rider is shot off along a chosen direction. OnRestart begins with
 * PickAngle; in OnFrame the throttle fixes first the angle and then the power, and Launch leaves
 * the mode in Flying, where OnFrame does no more than its base until the next restart. Both
 * choices swing with progress, which starts from zero for each.
 */
#include "game/race/CannonMode.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/draw/DebugLines.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"
#include "game/race/PlayerInput.h"

#include <cmath>

#include <glm/trigonometric.hpp>

using namespace Engine;

ENGINE_TYPE(CannonMode)

namespace {

Vector2 DirectionOf(float angle) {
    return {std::cos(glm::radians(angle)), std::sin(glm::radians(angle))};
}

}  // namespace

CannonMode& CannonMode::LoadGame(LevelData level, LevelEnvironmentType environment) {
    auto& mode = SceneObject::Create("CannonMode").Add<CannonMode>();
    mode.LoadLevel(std::move(level), environment).Done(mode, [&mode] { mode.Begin(); });
    return mode;
}

void CannonMode::Begin() {
    SetCurrentPlayer(AddLocalPlayer(true));
    gameCore.Restart();
    OnRestart(0);
    isLoaded = true;
}

void CannonMode::OnRestart(float) {
    state = State::PickAngle;
    progress = 0;
    gameCore.permissions.allowPlayerToThrottle = false;  // the throttle aims, it drops no gate
}

void CannonMode::OnFrame() {
    GameMode::OnFrame();
    if (!isLoaded || state == State::Flying) return;
    constexpr float angleSpeed = 180, highestAngle = 80;  // degrees
    constexpr float powerSpeed = 20, leastPower = 2, powerRange = 8;
    const auto time = static_cast<float>(Application::Current().clock.frameTime);
    const bool isPressed = PlayerInput::Current().throttle.isPressed();
    if (state == State::PickAngle) {
        progress += time * angleSpeed;
        // Swings between 0 and 80 degrees; there and back is 160 degrees, about 0.9 seconds.
        angle = PingPong(progress, highestAngle);
        Aim(10);
        if (!isPressed) return;
        state = State::PickPower;
        progress = 0;
    } else {
        progress += time * powerSpeed;
        // Swings between 2 and 10, there and back in 16 / 20 = 0.8 seconds.
        power = leastPower + PingPong(progress, powerRange);
        Aim(power);
        if (isPressed) Launch();
    }
}

// The line lasts for one frame, so it has to be added again in each frame of aiming.
void CannonMode::Aim(float length) const {
    const Vector3 from = currentPlayer()->riderPosition();
    DebugLines::Add(from, from + Vector3(DirectionOf(angle) * length, 0), Colour::white,
                    DebugLines::Lasting::Frame, 6);
}

void CannonMode::Launch() {
    constexpr float speedOfPower = 8;  // m/s
    state = State::Flying;
    gameCore.StartRace();
    // The least power of 2 throws him at 16 m/s, the greatest of 10 at 80 m/s.
    currentPlayer()->ThrowRider(DirectionOf(angle) * power * speedOfPower);
}
