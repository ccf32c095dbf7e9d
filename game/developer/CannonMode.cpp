/*
 * Lets the player aim and fire the rider with the throttle alone. OnRaceFrame moves through the
 * states: one press fixes the swinging angle, the next fixes the swinging power and launches, and
 * from then on the rider's own position is watched for the finish. The fields angle, power and
 * progress carry the choice from frame to frame.
 */
#include "game/developer/CannonMode.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/DebugLines.h"
#include "engine/math/Scalar.h"
#include "game/developer/HUDTopBar.h"
#include "game/developer/neural/GeneticMode.h"
#include "game/levels/Level.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/WayToRace.h"
#include "game/race/HUD.h"

#include <cmath>

#include <glm/trigonometric.hpp>

using namespace Engine;

ENGINE_TYPE(CannonMode)

namespace {

// A vector of length 1, so that callers can scale it to a length or a speed: 0 degrees gives (1,
// 0), 90 gives (0, 1).
Vector2 DirectionOf(float angle) {
    return {std::cos(glm::radians(angle)), std::sin(glm::radians(angle))};
}

}  // namespace

Promise<> CannonMode::LoadGame(LevelData level) {
    return Create<CannonMode>().LoadLevel(std::move(level));
}

Promise<> CannonMode::LoadGame(const std::string& levelId) {
    return WayToRace::Enter([](LoadingScreen& cover) { cover.InitCareer({}, ""); },
                            [levelId](Component&) { return Create<CannonMode>().LoadLevel(levelId); });
}

LevelData CannonMode::GenerateLevel() {
    constexpr float lowest = 1, highest = 3;  // metres
    return GeneticMode::GenerateLevel(lowest, highest);
}

void CannonMode::OnReady() {
    if (HUDTopBar::isShowing()) Service<HUDTopBar>().Hide();
    state = State::PickAngle;
    progress = 0;
    gameCore.permissions.allowPlayerToThrottle = false;  // the throttle aims, it drops no gate
}

Routine CannonMode::DelayedFinishRace() {
    co_await Seconds(defaultWaitUntilFinishRace);
    HUD::Hide();
    // The button may be pressed after the race is gone, so the callback holds a Ref and tests it.
    Service<HUDTopBar>().Show(HUDTopBar::Mode::Menu, [race = Ref(*this)] {
        if (race) race->ExitToMenu();
    });
}

// Behind the finish the back key does what the home button does.
GameMode::PauseExitAction CannonMode::pauseExitAction() const {
    return HUDTopBar::isShowing() ? PauseExitAction::Exit : PauseExitAction::Pause;
}

void CannonMode::OnRaceFrame() {
    if (state == State::Flying) return CheckFinish();
    constexpr float angleSpeed = 180, highestAngle = 80;  // degrees
    constexpr float powerSpeed = 20, leastPower = 2, powerRange = 8;
    const auto time = static_cast<float>(Application::Current().clock.frameTime);
    const bool isHeld = gameInput.wantsToDrive();
    const bool isPressed = isHeld && !wasHeld;
    // Only the frame in which the throttle goes down counts as a press. Otherwise the press that
    // picks the angle would launch the rider one frame later.
    wasHeld = isHeld;
    if (state == State::PickAngle) {
        progress += time * angleSpeed;
        // Swings between 0 and 80 degrees: after half a second progress is 90, and the angle is 70
        // on its way down.
        angle = PingPong(progress, highestAngle);
        Aim(10);
        if (!isPressed) return;
        state = State::PickPower;
        progress = 0;
    } else {
        progress += time * powerSpeed;
        // Swings between 2 and 10, which Launch turns into 16 to 80 m/s.
        power = leastPower + PingPong(progress, powerRange);
        Aim(power);
        if (isPressed) Launch();
    }
}

// The bike, which tells how far a racer is, has stayed at the cannon.
void CannonMode::CheckFinish() {
    Player& rider = *currentPlayer();
    const float finish = gameCore.level->levelData().finishLineWorldPosition();
    // The flag makes sure that the finish is told once, though the rider stays beyond the line in
    // later frames.
    if (rider.hasCrossedFinishLine || rider.riderPosition().x <= finish) return;
    rider.hasCrossedFinishLine = true;
    TellFinish(rider);
}

// The line lasts a single frame, so it has to be drawn anew in each frame of aiming.
void CannonMode::Aim(float length) const {
    const Vector3 from = currentPlayer()->riderPosition();
    DebugLines::Add(from, from + Vector3(DirectionOf(angle) * length, 0), Colour::white,
                    DebugLines::Lasting::Frame, 6);
}

void CannonMode::Launch() {
    constexpr float speedOfPower = 8;  // m/s
    state = State::Flying;
    gameCore.StartRace();
    currentPlayer()->ThrowRider(DirectionOf(angle) * power * speedOfPower);
}
