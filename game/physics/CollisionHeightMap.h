#pragma once

#include "game/physics/HeightMap.h"
#include "game/physics/Line.h"

namespace VerletPhysics {

/// The ground: straight lines through heights at equal distances, from x = 0 to the last sample. There is no
/// ground outside of it.
class CollisionHeightMap final : public HeightMap, public ICollisionStructure {
public:
    CollisionHeightMap() = default;
    CollisionHeightMap(std::vector<float> data, const Vector2d& scale);
    explicit CollisionHeightMap(const HeightMap& heightMap)
        : CollisionHeightMap(heightMap.data(), heightMap.scale()) {}

    void SetData(std::vector<float> data) override;
    void SetScale(const Vector2d& scale) override;

    /// Tests only the line under the end point.
    bool IntersectSegment(const Vector2d& start, const Vector2d& end,
                          IntersectionResult& result) const override;
    /// Tests the lines under the circle, starting at the side that it comes from.
    bool IntersectSphere(const Vector2d& center, const Vector2d& oldCenter, double radius,
                         IntersectionResult& result) const override;

private:
    void BuildLines();

    std::vector<Line> lines;
    double invXScale = 1;
};

}  // namespace VerletPhysics
