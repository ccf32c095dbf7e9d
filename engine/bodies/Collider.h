#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <memory>

namespace Engine {

/// A shape that others collide with: part of the RigidBody on its object or, else, on the nearest object
/// above; without one a thing that stands fast. Its own object's layer decides with whom a fixed one
/// collides, the body's layer with whom a part does. Fields and the object's scale count from the moment at
/// which the component becomes active.
class Collider : public Component {
public:
    Vector3 centre{0};  ///< on the object, scaled and turned with it

    void OnShow() override;
    void OnHide() override;

    ENGINE_DESCRIBE(Collider, (Component), centre)

protected:
    struct Shape;

private:
    friend class BodyWorld;

    virtual std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const = 0;
};

}  // namespace Engine
