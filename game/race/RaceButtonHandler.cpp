/*
 * Places the buttons by a layout and turns touches into calls on GameInput. UpdateInput first
 * shows all buttons as released, then looks for the nearest active button under each touch, which
 * Press lights up and translates. The go button sets no control while it is held: it leaves a
 * flag, and the step in which that flag falls sends the go.
 */
#include "game/race/RaceButtonHandler.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/backend/ControlLayout.h"
#include "game/race/GameInput.h"

#include <utility>

using Engine::Rectangle, Engine::Touch, Engine::Vector2;

ENGINE_TYPE(RaceButtonHandler)

namespace {

/// Hangs a button on the corner of the screen that is nearest to its place in a layout.
void Place(Rectangle& button, const Vector2& position) {
    // Layout places count x from the middle of the screen. On a screen of 1000 by 500, (400, 100)
    // is (900, 100) from the left, rounds to the corner (1, 0) and hangs at (-100, 100) from it.
    const Vector2 fromLeft = position + Vector2(ControlLayout::screen.x / 2, 0);
    const Vector2 corner = glm::round(fromLeft / ControlLayout::screen);
    button.SetAnchor(corner);
    button.SetPosition(fromLeft - corner * ControlLayout::screen);
}

}  // namespace

void RaceButtonHandler::Init(const ControlLayout& layout, bool hasAutoThrottle) {
    const auto place = [](const RaceButton& button, const Vector2& position) {
        Place(*button.object().Find<Rectangle>(), position);
    };
    Place(*restart, layout.restartButtonPosition);
    place(*throttle, layout.throttleButtonPosition);
    // Three buttons share this place, so only one of them may be active at a time; OnRestart and
    // UpdateInput see to that.
    place(*goButton, layout.throttleButtonPosition);
    place(*antiThrottle, layout.throttleButtonPosition);
    place(*brake, layout.brakeButtonPosition);
    place(*leanRight, layout.leanRightButtonPosition);
    place(*leanLeft, layout.leanLeftButtonPosition);
    isAutoThrottleEnabled = hasAutoThrottle;
    OnRestart();
}

void RaceButtonHandler::OnRestart() {
    throttle->object().SetActive(!isAutoThrottleEnabled);
    goButton->object().SetActive(isAutoThrottleEnabled);
    antiThrottle->object().SetActive(false);
    // Otherwise a finger held on the go button before the restart would count as lifted in the
    // next step.
    isAutoThrottlePressed = false;
}

void RaceButtonHandler::SetLeanEnabled(bool isEnabled) {
    leanLeft->object().SetActive(isEnabled);
    leanRight->object().SetActive(isEnabled);
}

void RaceButtonHandler::UpdateInput(GameInput& input) {
    SetAllButtonsNormalColor();
    // Keeps the flag of the last step and clears it; Press sets it again if a finger is still
    // there.
    const bool wasAutoThrottlePressed = std::exchange(isAutoThrottlePressed, false);
    const Engine::Camera* viewer = object().FindInParents<Engine::Canvas>()->viewer();
    for (const Touch& touch : Engine::Touches::all()) {
        if (touch.phase == Touch::Phase::Ended || !viewer) continue;
        const Vector2 place =
            Engine::PointerEvent::PlaceIn(*object().Find<Rectangle>(), touch.position, *viewer);
        if (RaceButton* button = FindButton(place)) Press(*button, input);
    }
    // Goes on only in the step of the release, which includes a finger that slides onto another
    // button.
    if (!wasAutoThrottlePressed || isAutoThrottlePressed) return;
    input.SetGo(true);
    // While throttle is not allowed the go button stays, so it can be pressed again.
    if (!input.allowPlayerToThrottle()) return;
    goButton->object().SetActive(false);
    antiThrottle->object().SetActive(true);
}

void RaceButtonHandler::SetAllButtonsNormalColor() {
    for (RaceButton* button : raceButtons()) button->ShowPressed(false);
}

// When two are equally near, the first one is pressed.
std::array<RaceButton*, 6> RaceButtonHandler::raceButtons() const {
    return {&*throttle, &*brake, &*leanRight, &*leanLeft, &*goButton, &*antiThrottle};
}

RaceButton* RaceButtonHandler::FindButton(const Vector2& place) const {
    if (place.y > object().Find<Rectangle>()->rect().top()) return nullptr;
    // The difference is the touch as seen from the restart button, which is what its own rect is
    // measured in.
    if (restart->object().isActive() && restart->rect().Contains(place - PlaceOf(*restart))) return nullptr;
    RaceButton* nearest = nullptr;
    // Starting from the radius makes one comparison serve for both limit and nearest; at exactly
    // that distance nothing is pressed.
    float least = buttonMaxRadius;
    for (RaceButton* button : raceButtons()) {
        const float distance = glm::distance(PlaceOf(*button->object().Find<Rectangle>()), place);
        if (!button->object().isActiveItself() || distance >= least) continue;
        nearest = button;
        least = distance;
    }
    return nearest;
}

Vector2 RaceButtonHandler::PlaceOf(const Rectangle& button) const {
    const Engine::Rect area = object().Find<Rectangle>()->rect();
    // In an area from (-500, -250) with size 1000 by 500, anchor (1, 0) and position (-100, 100)
    // give (400, -150).
    return Vector2(area.x, area.y) + button.anchorMin * area.size() + button.position();
}

void RaceButtonHandler::Press(RaceButton& button, GameInput& input) {
    button.ShowPressed(true);
    if (&button == throttle || &button == antiThrottle) input.SetThrottle(true);
    if (&button == brake) input.SetBrake(true);
    if (&button == leanLeft) input.SetLeanLeft(true);
    if (&button == leanRight) input.SetLeanRight(true);
    if (&button == goButton) isAutoThrottlePressed = true;
}
