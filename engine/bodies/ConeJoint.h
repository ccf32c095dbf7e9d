#pragma once

#include "engine/bodies/Joint.h"

namespace Engine {

/// A joint that swings to all sides and twists about its object's y axis, like a shoulder.
class ConeJoint : public Joint {
public:
    float swing = 45;  ///< how far the object's y axis may lean from its rest
    float twist = 20;  ///< how far it may turn about it, to either side

    ENGINE_DESCRIBE(ConeJoint, (Joint), swing, twist)

private:
    std::unique_ptr<Constraint> MakeConstraint(const Frames& frames) const override;
};

}  // namespace Engine
