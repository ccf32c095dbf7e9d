/*
 * Switches a boolean by click or from code and paints it as a knob that stands at one end of a
 * slab. Clicks pass through SetOn too, so listeners hear of both in the same way. The face keeps
 * only a reference to the toggle and reads its state anew at each drawing.
 */
#include "engine/ui/Toggle.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"

namespace Engine {

ENGINE_TYPE(Toggle, ToggleFace)

void Toggle::SetOn(bool isOn) {
    // Setting the same value again stays silent, which also ends the round when a listener sets it
    // back to what it is.
    if (isOn == on) return;
    // Stored before the event, so that a listener who asks isOn() gets the new value.
    on = isOn;
    onChange(on);
}

void Toggle::OnClick(const PointerEvent&) {
    if (!canUse()) return;
    SetOn(!on);
    NoteUse();
}

void ToggleFace::OnCreate() {
    toggle = object().FindInParents<Toggle>();
}

void ToggleFace::Draw(Brush& brush) {
    const bool isOff = !toggle->canUse(), isOn = toggle->isOn();
    const Rect place = rectangle().rect();
    brush.AddLeaning(place, Style::ColourOf(isOff ? "disabled" : isOn ? "lagoon" : "stone"), 12);
    brush.AddLeaning(place, Style::ColourOf(isOff ? "disabledEdge" : isOn ? "lagoonLip" : "common"), 12, 2);

    const float press = toggle->press();
    // From 42 wide at rest to 52 at a press of 1; the knob grows away from the end where it
    // stands.
    const float width = LerpUnclamped(42.f, 52.f, press);
    Rect knob{isOn ? place.right() - width - 5 : place.left() + 5, place.bottom() + 5, width,
              place.height - 10};
    if (!isOff)
        brush.AddLeaning({knob.x, knob.y - 4, knob.width, knob.height + 4},
                         Style::ColourOf("shadow").WithOpacity(0.35f), 9);
    brush.AddLeaning(
        knob,
        isOff ? Style::ColourOf("knobDisabled") : Lerp(Colour::white, Style::ColourOf("knobHeld"), press), 9);
    const Colour sign = Style::ColourOf(isOff ? "dust" : isOn ? "lagoon" : "common");
    const Vector2 centre = knob.centre();
    brush.AddPicture(Resources::Load<Texture>(isOn ? "Icons/check" : "Icons/minus"),
                     {centre.x - 10, centre.y - 10, 20, 20}, sign);
}

}  // namespace Engine
