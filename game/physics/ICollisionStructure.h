#pragma once

#include "game/physics/Vector2d.h"

namespace VerletPhysics {

class Line;

/// A contact of a particle or a wheel with something solid.
struct IntersectionResult {
    Vector2d intersectionPoint;
    Vector2d normal{0, 1};  ///< of the surface, with length 1, pointing out of the solid
    /// For a path: the share of it before the contact. For a wheel: the distance from its centre to the
    /// contact as a share of its radius.
    double t = 0;
    const Line* collisionPrimitive = nullptr;  ///< the line that was hit

    /// Takes over the contact, not the line that was hit.
    void Set(const IntersectionResult& other) {
        intersectionPoint = other.intersectionPoint;
        normal = other.normal;
        t = other.t;
    }
};

/// Something solid that particles and wheels run into: the ground, a box.
class ICollisionStructure {
public:
    virtual ~ICollisionStructure() = default;

    /// Whether the way from start to end leads into the solid; the result then tells where.
    virtual bool IntersectSegment(const Vector2d& start, const Vector2d& end,
                                  IntersectionResult& result) const = 0;
    /// Whether a circle touches the solid. Its old centre only tells which way it moves.
    virtual bool IntersectSphere(const Vector2d& center, const Vector2d& oldCenter, double radius,
                                 IntersectionResult& result) const = 0;
};

}  // namespace VerletPhysics
