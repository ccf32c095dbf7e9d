#include "game/physics/CollisionHeightMap.h"

namespace VerletPhysics {

CollisionHeightMap::CollisionHeightMap(std::vector<float> data, const Vector2d& scale)
    : HeightMap(std::move(data), scale) {
    BuildLines();
}

void CollisionHeightMap::SetData(std::vector<float> data) {
    HeightMap::SetData(std::move(data));
    BuildLines();
}

void CollisionHeightMap::SetScale(const Vector2d& scale) {
    HeightMap::SetScale(scale);
    BuildLines();
}

void CollisionHeightMap::BuildLines() {
    if (size() == 0) return;
    lines.clear();
    lines.reserve(static_cast<size_t>(size() - 1));
    for (int i = 0; i + 1 < size(); ++i)
        lines.emplace_back(Vector2d(scale().x * i, GetHeightAt(i)),
                           Vector2d(scale().x * (i + 1), GetHeightAt(i + 1)));
    invXScale = 1 / scale().x;
}

bool CollisionHeightMap::IntersectSegment(const Vector2d& start, const Vector2d& end,
                                          IntersectionResult& result) const {
    const double index = end.x * invXScale;
    if (!(index >= 0 && index < static_cast<double>(lines.size()))) return false;  // also for not-a-number
    const Line& line = lines[static_cast<size_t>(index)];
    if (!line.IntersectSegment(start, end, result)) return false;
    result.collisionPrimitive = &line;
    return true;
}

bool CollisionHeightMap::IntersectSphere(const Vector2d& center, const Vector2d& oldCenter, double radius,
                                         IntersectionResult& result) const {
    result.collisionPrimitive = nullptr;
    const double middle = std::nearbyint(center.x * invXScale);
    const int count = static_cast<int>(lines.size());
    const int reach = static_cast<int>(std::ceil(invXScale * radius));
    if (!(middle + reach >= 0 && middle - reach < count)) return false;

    const int first = static_cast<int>(middle) - reach;
    const int last = static_cast<int>(middle) + reach - 1;
    const bool movesLeft = center.x - oldCenter.x < 0;
    IntersectionResult corner;
    bool touchesCorner = false;
    for (int step = 0; step < 2 * reach; ++step) {
        const int index = movesLeft ? first + step : last - step;
        if (index < 0 || index >= count) continue;
        const Line& line = lines[static_cast<size_t>(index)];
        if (!line.IntersectSphere(center, oldCenter, radius, result)) continue;

        const double left = scale().x * index;
        const double right = scale().x * (index + 1);
        const double x = result.intersectionPoint.x;
        if (left <= x && x < right) {
            result.collisionPrimitive = &line;
            return true;
        }
        // The line is touched beyond its end: then the end itself may still be within the circle.
        const double cornerX = x >= left ? right : left;
        const Vector2d end(cornerX, (line.d - cornerX * line.normal.x) / line.normal.y);
        touchesCorner |= IntersectCorner(end, center, radius, line, corner);
    }
    if (touchesCorner) result.Set(corner);
    return touchesCorner;
}

}  // namespace VerletPhysics
