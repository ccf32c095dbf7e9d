#pragma once

#include "engine/bodies/Collider.h"

namespace Engine {

/// A box that lies along the axes of its object.
class BoxCollider : public Collider {
public:
    Vector3 size{1};

    ENGINE_DESCRIBE(BoxCollider, (Collider), size)

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;
};

}  // namespace Engine
