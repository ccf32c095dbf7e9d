#pragma once

#include "engine/bodies/Collider.h"

namespace Engine {

/// A rod with round ends that stands along its object's y axis, as a limb does along its bone.
class CapsuleCollider : public Collider {
public:
    float radius = 0.5f;
    float length = 2;  ///< with both ends

    ENGINE_DESCRIBE(CapsuleCollider, (Collider), radius, length)

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;
};

}  // namespace Engine
