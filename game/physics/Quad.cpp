/*
 * Builds an upright box out of four corner points and the four lines between them, and tests a
 * moving point or circle against it. Set must fill corners before lines, since each line is made
 * from two corners. Both tests first drop what is too far away, then ask the lines one after the
 * other and let Contains confirm the hit. The result points into this box's own lines, so it must
 * not outlive the box.
 */
#include "game/physics/Quad.h"

namespace VerletPhysics {

void Quad::Set(const Vector2d& topLeft, const Vector2d& bottomRight) {
    corners = {topLeft, {bottomRight.x, topLeft.y}, bottomRight, {topLeft.x, bottomRight.y}};
    for (size_t i = 0; i < 4; ++i) lines[i] = Line(corners[i], corners[(i + 1) % 4]);
}

bool Quad::Contains(const Vector2d& point) const {
    return topLeft().x <= point.x && point.x <= bottomRight().x && bottomRight().y <= point.y &&
           point.y <= topLeft().y;
}

bool Quad::IntersectSegment(const Vector2d& start, const Vector2d& end, IntersectionResult& result) const {
    // A cheap test on x alone: a segment wholly left or right of the box needs no look at its
    // lines.
    if (std::max(start.x, end.x) < topLeft().x || std::min(start.x, end.x) > topRight().x) return false;
    for (const Line& line : lines) {
        if (!line.IntersectSegment(start, end, result) || !Contains(result.intersectionPoint)) continue;
        result.collisionPrimitive = &line;
        return true;
    }
    return false;
}

bool Quad::IntersectSphere(const Vector2d& center, const Vector2d& oldCenter, double radius,
                           IntersectionResult& result) const {
    result.collisionPrimitive = nullptr;
    const Vector2d middle = (topLeft() + bottomRight()) * 0.5;
    // The box's half size plus the radius is the furthest the centre may be: a box 4 wide and a
    // radius of 1 allow 3 to either side.
    if (std::abs(middle.x - center.x) > topRight().x - middle.x + radius ||
        std::abs(middle.y - center.y) > topRight().y - middle.y + radius)
        return false;

    const size_t firstEdge = center.x - oldCenter.x > 0 ? 3 : 1;  // the one that the circle moves towards
    IntersectionResult corner;
    bool touchesCorner = false;
    for (size_t i = 0; i < 4; ++i) {
        const size_t edge = (firstEdge + i) % 4;
        if (!lines[edge].IntersectSphere(center, oldCenter, radius, result)) continue;
        if (Contains(result.intersectionPoint)) {
            result.collisionPrimitive = &lines[edge];
            return true;
        }
        // The circle may reach this line only beyond its end. The corner is noted, but a proper
        // hit on a later line still wins over it.
        touchesCorner |= IntersectCorner(corners[(edge + 1) % 4], center, radius, corner);
    }
    if (touchesCorner) result = corner;
    return touchesCorner;
}

}  // namespace VerletPhysics
