#pragma once

#include "engine/bodies/Joint.h"

namespace Engine {

/// A joint that turns about one axis, like a knee.
class HingeJoint : public Joint {
public:
    Vector3 axis{1, 0, 0};  ///< on the joint's object
    float minAngle = 0;     ///< from -180
    float maxAngle = 0;     ///< to 180

    ENGINE_DESCRIBE(HingeJoint, (Joint), axis, minAngle, maxAngle)

private:
    std::unique_ptr<Constraint> MakeConstraint(const Frames& frames) const override;
};

}  // namespace Engine
