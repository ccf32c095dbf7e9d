#pragma once

#include "game/physics/Line.h"

#include <array>

namespace VerletPhysics {

/// A solid upright box.
class Quad final : public ICollisionStructure {
public:
    Quad() : Quad({0, 1}, {1, 0}) {}
    Quad(const Vector2d& topLeft, const Vector2d& bottomRight) { Set(topLeft, bottomRight); }

    void Set(const Vector2d& topLeft, const Vector2d& bottomRight);
    const Vector2d& topLeft() const { return corners[0]; }
    const Vector2d& topRight() const { return corners[1]; }
    const Vector2d& bottomRight() const { return corners[2]; }
    const Vector2d& bottomLeft() const { return corners[3]; }

    bool IntersectSegment(const Vector2d& start, const Vector2d& end,
                          IntersectionResult& result) const override;
    bool IntersectSphere(const Vector2d& center, const Vector2d& oldCenter, double radius,
                         IntersectionResult& result) const override;

private:
    bool Contains(const Vector2d& point) const;

    std::array<Vector2d, 4> corners;  ///< clockwise from the top left
    std::array<Line, 4> lines;        ///< each from its corner to the next one: top, right, bottom, left
};

}  // namespace VerletPhysics
