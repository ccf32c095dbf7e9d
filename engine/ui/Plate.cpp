/*
 * Draws a surface as one brush entry, then sets the brush's ink colour to suit the brightness of
 * what lies beneath.
 */
#include "engine/ui/Plate.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Plate)

void Plate::Draw(Brush& brush) {
    const Rect place = rectangle().rect();
    brush.Add({.place = place,
               .top = colour,
               .bottom = lowerColour.value_or(colour),
               .radius = radius < 0 ? RadiusOf(place.height) : radius,
               .cut = cut,
               .line = line,
               .blur = blur,
               .lean = leans ? Brush::lean : 0});
    // An outline, a surface less than half opaque or a colour with negative red leaves the ink as
    // it was.
    if (line > 0 || colour.a < 0.5f || colour.r < 0) return;
    // Pure green gives 0.59 and takes ink, pure red 0.3 and takes chalk; lowerColour does not
    // count.
    const float brightness = colour.r * 0.3f + colour.g * 0.59f + colour.b * 0.11f;
    brush.inkColour = Style::ColourOf(brightness < 0.5f ? "chalk" : "ink");
}

float Plate::RadiusOf(float height) {
    return std::min(14.f, height * 0.2f);
}

}  // namespace Engine
