#pragma once

#include "engine/bodies/RigidBody.h"

#include <memory>

namespace Engine {

/// Ties the body on its object to another one, at the place where the object has its origin. The two do not
/// collide with each other. Angles are in degrees and measured from the pose in which the joint was created.
class Joint : public Component {
public:
    /// The other body; when none is set, the nearest one above the object.
    Ref<RigidBody> connected;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    ENGINE_DESCRIBE(Joint, (Component), connected)

protected:
    struct Constraint;
    struct Frames;

private:
    friend class BodyWorld;

    virtual std::unique_ptr<Constraint> MakeConstraint(const Frames& frames) const = 0;

    Vector3 anchor{0};            ///< the joint's place, seen from the connected object
    Quaternion rest{1, 0, 0, 0};  ///< the object's rotation, seen from there
};

}  // namespace Engine
