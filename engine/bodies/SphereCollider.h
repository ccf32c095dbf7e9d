#pragma once

#include "engine/bodies/Collider.h"

namespace Engine {

class SphereCollider : public Collider {
public:
    float radius = 0.5f;

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;
};

}  // namespace Engine
