/*
 * Draws the line twice, first wider by 3 on both sides in a nearly opaque white, then in its own
 * colour and width, which are put back in between.
 */
#include "game/editor/HandleLine.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

#include <utility>

using namespace Engine;

ENGINE_TYPE(HandleLine)

void HandleLine::Draw(Brush& brush) {
    constexpr float edge = 3;
    const Colour ownColour = std::exchange(colour, Colour::white.WithOpacity(0.85f));
    width += 2 * edge;
    Polyline::Draw(brush);
    colour = ownColour;
    width -= 2 * edge;
    isDashed ? DashedLine::Draw(brush) : Polyline::Draw(brush);
}
