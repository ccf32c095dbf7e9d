/*
 * Turns a touch on the area into two shares of its size, and these back into a place for the
 * handle. A press counts as a first drag, so both reach SetSliderValue(). Only the way from a
 * touch raises valueChanged; a value set from code moves the handle silently.
 */
#include "game/menus/Slider2D.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(Slider2D)

void Slider2D::SetSliderValue(const Vector2& newValue) {
    value = newValue;
    button->SetPosition((value - 0.5f) * object().Find<Rectangle>()->size());
}

void Slider2D::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    OnDrag(event);
}

void Slider2D::OnDrag(const PointerEvent& event) {
    if (!isPressed() || !event.viewer) return;
    Rectangle& area = *object().Find<Rectangle>();
    const Rect place = area.rect();
    // With a left edge at -100 and a width of 200, a touch at 50 gives (50 + 100) / 200 = 0.75,
    // and the handle goes to (0.75 - 0.5) * 200 = 50.
    const Vector2 share = (event.PlaceIn(area) - Vector2(place.x, place.y)) / place.size();
    SetSliderValue(glm::clamp(share, Vector2(0), Vector2(1)));
    valueChanged(value);
}
