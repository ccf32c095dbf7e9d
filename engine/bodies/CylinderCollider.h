#pragma once

#include "engine/bodies/Collider.h"

namespace Engine {

/// A disc or a drum about its object's z axis, as a wheel seen from the side.
class CylinderCollider : public Collider {
public:
    float radius = 0.5f;
    float width = 0.2f;

    ENGINE_DESCRIBE(CylinderCollider, (Collider), radius, width)

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;
};

}  // namespace Engine
