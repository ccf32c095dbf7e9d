#include "game/editor/HandleLine.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(HandleLine)

void HandleLine::Draw(Brush& brush) {
    constexpr float edge = 3, dash = 10, gap = 8;
    const Colour ownColour = std::exchange(colour, Colour::white.WithOpacity(0.85f));
    width += 2 * edge;
    Polyline::Draw(brush);
    colour = ownColour;
    width -= 2 * edge;
    if (!isDashed || points.size() != 2) return Polyline::Draw(brush);

    const std::vector<Vector2> ends = points;
    const float length = glm::distance(ends[0], ends[1]);
    const Vector2 way = length > 0 ? (ends[1] - ends[0]) / length : Vector2(0);
    for (float start = 0; start < length; start += dash + gap) {
        points = {ends[0] + way * start, ends[0] + way * std::min(start + dash, length)};
        Polyline::Draw(brush);
    }
    points = ends;
}
