#pragma once

#include "game/physics/ConstraintStick.h"

namespace VerletPhysics {

/// Holds the front suspension down at the start. Once releasable it lets go by itself as soon as the fork is
/// pressed further together, and stays off until its owner switches it on again.
class ConstraintHoleshotDevice : public ConstraintStick {
public:
    ConstraintHoleshotDevice(Particle& first, Particle& second)
        : ConstraintStick(first, second, Acts::WhenLonger) {}

    void Satisfy(double dt) override {
        ConstraintStick::Satisfy(dt);
        if (releasable && delta().lengthSquared() < 0.8 * restLength * restLength) isActive = false;
    }

    bool releasable = false;
};

}  // namespace VerletPhysics
