/*
 * A collider given by one described number, its radius; the MakeShape override turns it into a
 * shape.
 */
#pragma once

#include "engine/bodies/Collider.h"

namespace Engine {

class SphereCollider : public Collider {
public:
    float radius = 0.5f;

    ENGINE_DESCRIBE(SphereCollider, (Collider), radius)

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;
};

}  // namespace Engine
