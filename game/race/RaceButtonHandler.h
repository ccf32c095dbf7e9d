#pragma once

#include "engine/ui/Rectangle.h"
#include "game/race/RaceButton.h"

#include <array>

class GameInput;
struct ControlLayout;

/// Turns fingers into the controls of a bike. Each presses the race button that is nearest, so nobody has to
/// look where his thumbs are. Parents of the buttons are as large as the Rectangle beside it.
///
/// With the automatic throttle there is a go button: the bike drives by itself as soon as the finger leaves
/// it. In its place comes a button that holds the bike back.
class RaceButtonHandler : public Engine::Component {
public:
    Engine::Ref<RaceButton> throttle, brake, leanRight, leanLeft, goButton, antiThrottle;
    /// A finger on this ordinary button presses none of the others.
    Engine::Ref<Engine::Rectangle> restart;
    float buttonMaxRadius = 800;  ///< a finger that is farther from all buttons presses none

    void Init(const ControlLayout& layout, bool hasAutoThrottle);
    /// Shows the buttons with which a ride begins.
    void OnRestart();
    void SetLeanEnabled(bool isEnabled);

    /// Once in every fixed step: presses what lies under the fingers now.
    void UpdateInput(GameInput& input);
    void SetAllButtonsNormalColor();

    void OnPause(bool /*isPaused*/) override { SetAllButtonsNormalColor(); }

    ENGINE_DESCRIBE(RaceButtonHandler, (Engine::Component), throttle, brake, leanRight, leanLeft, goButton,
                    antiThrottle, restart, buttonMaxRadius)

private:
    std::array<RaceButton*, 6> raceButtons() const;
    RaceButton* FindButton(const Engine::Vector2& place) const;
    /// The middle of a button, on the Rectangle beside this.
    Engine::Vector2 PlaceOf(const Engine::Rectangle& button) const;
    void Press(RaceButton& button, GameInput& input);

    bool isAutoThrottleEnabled = false;
    bool isAutoThrottlePressed = false;  ///< a finger is on the go button
};
