/*
 * Keeps a number within a range, and draws such a share as a knob on a line or as a bar. Arrows
 * and fingers change the slider through SetValue, which limits the value and reports real changes.
 * SliderFace asks its slider for share and press at each drawing, and needs one at or above its
 * object.
 */
#include "engine/ui/Slider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Slider, SliderFace, ProgressBar)

void Slider::SetValue(float value) {
    // Rounded first, then limited, so the result stays in the range. The inner max keeps
    // std::clamp defined when most is below least; the value is then least.
    value = std::clamp(isWhole ? Round(value) : value, least, std::max(least, most));
    if (value == current) return;
    current = value;
    onChange(current);
}

bool Slider::OnArrow(const Vector2& direction) {
    constexpr float steps = 20;
    if (direction.x == 0) return false;
    // A twentieth of the range, but at least 1 for whole numbers: 0 to 10 would give 0.5, which
    // rounding could turn back into the old value.
    SetValue(current + direction.x * std::max((most - least) / steps, isWhole ? 1.f : 0.f));
    return true;
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    Follow(event);
}

void Slider::OnDrag(const PointerEvent& event) {
    Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    if (!isPressed() || !event.viewer) return;
    Rectangle& line = object().FindOrAdd<Rectangle>();
    const Rect place = line.rect();
    // On a line from 100 to 300 with a range of 0 to 8, a finger at 150 sets 2. SetValue limits
    // what lies beyond the ends.
    SetValue(Lerp(least, most, InverseLerp(place.left(), place.right(), event.PlaceIn(line).x)));
}

void SliderFace::OnCreate() {
    slider = object().FindInParents<Slider>();
}

void SliderFace::Draw(Brush& brush) {
    const bool isOff = !slider->canUse();
    const Rect place = rectangle().rect();
    const Vector2 middle = place.centre();
    const float knobAt = place.x + place.width * slider->share();
    const auto add = [&](float left, float y, float width, float height, float radius, const Colour& top,
                         const Colour& bottom, float blur = 0) {
        brush.Add({.place = {left, y - height / 2, width, height},
                   .top = top,
                   .bottom = bottom,
                   .radius = radius,
                   .blur = blur,
                   .lean = Brush::lean});
    };
    const Colour track = Style::ColourOf(isOff ? "disabled" : "line");
    const Colour filled = Style::ColourOf(isOff ? "filledDisabled" : "lagoon");
    add(place.x, middle.y, place.width, 14, 5, track, track);
    add(place.x, middle.y, knobAt - place.x, 14, 5, filled, filled);

    // Pressed, the knob grows by up to 16 percent about its middle, because left is taken from the
    // grown width.
    const float size = 1 + 0.16f * slider->press();
    const float width = 30 * size, height = 46 * size, left = knobAt - width / 2;
    const Colour lip = Style::ColourOf("sunLip");
    if (!isOff) {
        const Colour shadow = Style::ColourOf("shadow").WithOpacity(0.2f);
        add(left, middle.y - 8, width, height, 9, shadow, shadow, 9);
        add(left, middle.y - 5, width, height, 9, lip, lip);
    }
    const Colour flat = Style::ColourOf("knobFlat");
    add(left, middle.y, width, height, 9, isOff ? flat : Style::ColourOf("goTop"),
        isOff ? flat : Style::ColourOf("goBottom"));
    const Colour grip = isOff ? Style::ColourOf("dust") : lip;
    for (const float side : {-4.f, 4.f}) add(knobAt + side - 1.5f, middle.y, 3, 16, 1, grip, grip);
}

void ProgressBar::Draw(Brush& brush) {
    const Rect place = rectangle().rect();
    const float height = place.height;
    brush.AddLeaning(place, back.value_or(Style::ColourOf(isStopped ? "disabled" : "line")), height * 0.35f);
    if (value <= 0) return;
    // At least as long as the bar is high, which leaves room for the corners: 0.01 of a bar of 200
    // by 20 gives 20, not 2.
    const float length = std::max(place.width * std::min(value, 1.f), height);
    // Only with a negative red does the state choose the colour.
    const Colour full = colour.r >= 0 ? colour
                                      : Style::ColourOf(isStopped   ? "filledDisabled"
                                                        : value < 1 ? "orange"
                                                                    : "lagoon");
    brush.AddLeaning({place.x, place.y, length, height}, full, height * 0.35f);
    if (isStopped || height <= 11) return;
    const Colour shine = Colour::white.WithOpacity(0.4f);
    brush.AddLeaning(
        {place.x + 4 + height * 0.2f * Brush::lean, place.top() - height * 0.38f, length - 8, height * 0.18f},
        shine, 1);
}

}  // namespace Engine
