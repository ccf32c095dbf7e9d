/*
 * Draws a polyline as dashes by lending the base class two points at a time: each dash takes the
 * place of the points, is drawn as an open line, and at the end the real points and isClosed are
 * put back.
 */
#include "engine/ui/DashedLine.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

#include <algorithm>
#include <utility>

namespace Engine {

ENGINE_TYPE(DashedLine)

void DashedLine::Draw(Brush& brush) {
    const bool wasClosed = std::exchange(isClosed, false);
    const std::vector<Vector2> corners = points;
    for (size_t i = 0; i + (wasClosed ? 0 : 1) < corners.size(); ++i) {
        const Vector2 from = corners[i], to = corners[(i + 1) % corners.size()];
        const float length = glm::distance(from, to);
        // With a length of 40, dashes of 10 and gaps of 8 start at 0, 18 and 36, the last cut to
        // 4.
        for (float start = 0; start < length; start += dash + gap) {
            const float end = std::min(start + dash, length);
            points = {glm::mix(from, to, start / length), glm::mix(from, to, end / length)};
            Polyline::Draw(brush);
        }
    }
    points = corners;
    isClosed = wasClosed;
}

}  // namespace Engine
