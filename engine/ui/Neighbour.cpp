/*
 * Picks the rectangle that an arrow leads to, by giving each candidate a distance and keeping the
 * least, and works out which pixels a UI object covers.
 */
#include "engine/ui/Neighbour.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <cmath>

namespace Engine {

std::optional<size_t> FindNeighbour(const Rect& from, const Vector2& direction,
                                    const std::vector<Rect>& places) {
    constexpr float turn = 300;    // what lies aside counts as so much farther away,
    constexpr float sidestep = 8;  // and each unit aside as so many ahead
    // At right angles to the direction only if that runs along an axis; the sign is lost in the
    // absolute values below.
    const Vector2 across(direction.y, direction.x);
    std::optional<size_t> nearest;
    float least = INFINITY;
    for (size_t i = 0; i < places.size(); ++i) {
        const Vector2 way = places[i].centre() - from.centre(),
                      sizes = (places[i].size() + from.size()) / 2.f;
        const float ahead = glm::dot(way, direction), besideCentre = std::abs(glm::dot(way, across));
        const float gap = std::max(ahead - std::abs(glm::dot(sizes, direction)), 0.f);
        const float aside = std::max(besideCentre - std::abs(glm::dot(sizes, across)), 0.f);
        // Drops what is behind or level, too far to the side, or aside without a gap ahead.
        if (ahead <= 1 || aside > ahead * 2 || (aside > 0 && gap == 0)) continue;
        // Straight ahead with a gap of 200 costs 200; a gap of 20 with 10 aside and centres 50
        // apart costs 20 + 12.5 + 300 + 80 = 412.5, so the farther one wins.
        const float distance = gap + besideCentre / 4 + (aside > 0 ? turn + sidestep * aside : 0);
        if (distance >= least) continue;
        least = distance;
        nearest = i;
    }
    return nearest;
}

Rect PlaceOnScreen(const SceneObject& object) {
    const Camera& viewer = *object.FindInParents<Canvas>()->viewer();
    const auto corners = object.Find<Rectangle>()->worldCorners();
    const Vector2 low(viewer.WorldToScreen(corners[0])), high(viewer.WorldToScreen(corners[2]));
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

}  // namespace Engine
