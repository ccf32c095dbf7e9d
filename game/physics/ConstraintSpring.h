#pragma once

#include "game/physics/ConstraintStick.h"

namespace VerletPhysics {

/// A stick that corrects only a part of its error in each substep.
class ConstraintSpring : public ConstraintStick {
public:
    ConstraintSpring(Particle& first, Particle& second, double stiffness = 36)
        : ConstraintStick(first, second), stiffness(stiffness) {}

    void Satisfy(double dt) override { Correct(stiffness * dt); }

    double stiffness;  ///< share of the error corrected per second
};

/// Acts only while the particles are too far apart.
class ConstraintPullingSpring : public ConstraintSpring {
public:
    using ConstraintSpring::ConstraintSpring;
    void Satisfy(double dt) override {
        if (isLonger()) Correct(stiffness * dt);
    }
};

/// Acts only while the particles are too near.
class ConstraintPushingSpring : public ConstraintSpring {
public:
    using ConstraintSpring::ConstraintSpring;
    void Satisfy(double dt) override {
        if (isShorter()) Correct(stiffness * dt);
    }
};

}  // namespace VerletPhysics
