#pragma once

#include "game/physics/ICollisionStructure.h"

#include <cassert>

namespace VerletPhysics {

/// An endless straight surface; everything behind it is solid. Drawn from left to right its normal points up.
class Line final : public ICollisionStructure {
public:
    Line() = default;
    Line(const Vector2d& a, const Vector2d& b) {
        const Vector2d across(a.y - b.y, b.x - a.x);
        normal = across.Divide(across.length());
        d = normal.Dot(a);
    }
    Line(const Vector2d& normal, double d) : normal(normal), d(d) {
        assert(std::abs(normal.lengthSquared() - 1) < 1e-6);
    }

    bool IntersectSegment(const Vector2d& start, const Vector2d& end,
                          IntersectionResult& result) const override {
        // Written such that a not-a-number touches nothing.
        const double endHeight = normal.Dot(end) - d;
        if (!(endHeight < 0)) return false;
        const double startHeight = normal.Dot(start) - d;
        if (!(startHeight >= 0)) return false;
        result.t = startHeight / (startHeight - endHeight);
        result.intersectionPoint = start + (end - start) * result.t;
        result.normal = normal;
        return true;
    }

    bool IntersectSphere(const Vector2d& center, const Vector2d&, double radius,
                         IntersectionResult& result) const override {
        return IntersectSegment(center, center - normal * radius, result);
    }

    Vector2d normal{0, 1};
    double d = 0;  ///< distance from the origin along the normal
};

/// A circle's contact with a corner: none unless the corner lies within the circle.
inline bool IntersectCorner(const Vector2d& corner, const Vector2d& center, double radius,
                            IntersectionResult& result) {
    const Vector2d toCenter = center - corner;
    const double distance = toCenter.length();
    if (distance >= radius || distance == 0) return false;
    result = {corner, toCenter.Divide(distance), distance / radius};
    return true;
}

}  // namespace VerletPhysics
