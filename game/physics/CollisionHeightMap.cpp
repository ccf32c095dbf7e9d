/*
 * Turns height samples into a chain of lines and tests segments and circles against it. Line i
 * reaches from scale().x * i to scale().x * (i + 1), so both tests get from an x coordinate to an
 * index by multiplying with invXScale, without a search. A change of data or scale must therefore
 * rebuild the lines.
 */
#include "game/physics/CollisionHeightMap.h"

#include <cassert>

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
    // Without samples, size() - 1 would be negative and turn into a huge count for reserve. A
    // single sample gives no lines.
    if (size() == 0) return;
    assert(scale().x > 0 && "the ground is below a line that goes to the right");
    lines.clear();
    lines.reserve(static_cast<size_t>(size() - 1));
    for (int i = 0; i + 1 < size(); ++i)
        lines.emplace_back(Vector2d(scale().x * i, GetHeightAt(i)),
                           Vector2d(scale().x * (i + 1), GetHeightAt(i + 1)));
    lineCount = static_cast<double>(lines.size());
    invXScale = 1 / scale().x;
}

bool CollisionHeightMap::IntersectSegment(const Vector2d& start, const Vector2d& end,
                                          IntersectionResult& result) const {
    const double position = end.x * invXScale;
    if (!(position >= 0 && position < lineCount)) return false;  // also for not-a-number
    const Line& line = lines[static_cast<size_t>(static_cast<ptrdiff_t>(position))];
    if (!line.IntersectSegment(start, end, result)) return false;
    result.collisionPrimitive = &line;
    return true;
}

bool CollisionHeightMap::IntersectSphere(const Vector2d& center, const Vector2d& oldCenter, double radius,
                                         IntersectionResult& result) const {
    const double middle = std::nearbyint(center.x * invXScale);
    const double reach = std::ceil(radius * invXScale);
    if (!(middle + reach >= 0 && middle - reach < lineCount)) return false;  // also for not-a-number

    const int first = static_cast<int>(std::max(middle - reach, 0.0));
    const int last = static_cast<int>(std::min(middle + reach, lineCount)) - 1;
    const bool movesLeft = center.x - oldCenter.x < 0;
    Vector2d corner;
    bool touchesCorner = false;
    for (int step = 0; step <= last - first; ++step) {
        // The order matters: the first line touched between its ends wins, whereas the last corner
        // found is kept.
        const int index = movesLeft ? first + step : last - step;
        const Line& line = lines[static_cast<size_t>(index)];
        const double height = line.normal.Dot(center) - line.d;
        if (height < 0 || height >= radius) continue;

        const Vector2d foot = center - line.normal * height;
        // The right end is left out, so a foot exactly on a shared sample belongs to one line
        // only.
        if (scale().x * index <= foot.x && foot.x < scale().x * (index + 1)) {
            result = {foot, line.normal, height / radius, &line};
            return true;
        }
        // The line is touched beyond its end: then the end itself may still be within the circle.
        const int end = foot.x < scale().x * index ? index : index + 1;
        const Vector2d point(scale().x * end, GetHeightAt(end));
        if ((center - point).lengthSquared() >= radius * radius) continue;
        corner = point;
        touchesCorner = true;
    }
    return touchesCorner && IntersectCorner(corner, center, radius, result);
}

}  // namespace VerletPhysics
