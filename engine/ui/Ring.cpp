/*
 * Draws two outlines around a rectangle: a dark, wider one and on it a white one whose opacity
 * swings with the unscaled clock. The component's Draw decides whether the ring is due and hands
 * its own Rectangle to the static Draw, which keeps no state and can serve other callers too.
 */
#include "engine/ui/Ring.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"

#include <cmath>
#include <numbers>

namespace Engine {

ENGINE_TYPE(Ring)

void Ring::Draw(Brush& brush) {
    if (Service<Chooser>().chosen()) return;
    const Control* control = object().Find<Control>();
    // Without a Control beside it the ring is drawn as well; a Rectangle has to be there.
    if (!control || control->canUse()) Draw(*object().Find<Rectangle>(), brush);
}

void Ring::Draw(const Rectangle& rectangle, Brush& brush) {
    constexpr float gap = 8, line = 4, secondsForBreath = 1.2f;
    constexpr float leastCard = 240;  // buttons lean, and cards stand upright
    const float time = static_cast<float>(Application::Current().clock.unscaledTime);
    // Brings the sine to 0 to 1, so the white goes from 0.45 to 0.85 and back in 1.2 seconds.
    const float breath = std::sin(time * 2 * std::numbers::pi_v<float> / secondsForBreath) / 2 + 0.5f;
    Rect place = rectangle.rect();
    place = {place.x - gap, place.y - gap, place.width + 2 * gap, place.height + 2 * gap};
    const float radius = Plate::RadiusOf(place.height);
    // The height already includes the gap on both sides, so a rectangle stands upright from 224
    // units on.
    const float lean = place.height < leastCard ? Brush::lean : 0;
    const float past = gap + line + lean * place.height / 2;  // else lists that scroll cut it off
    const auto draw = [&](const Colour& colour, float width) {
        brush.Add({.place = place,
                   .top = colour,
                   .bottom = colour,
                   .radius = radius,
                   .line = width,
                   .lean = lean,
                   .past = past});
    };
    draw(Style::ColourOf("ink").WithOpacity(0.5f), line + 4);  // on chalk white alone is not seen
    draw(Colour::white.WithOpacity(0.45f + 0.4f * breath), line);
}

}  // namespace Engine
