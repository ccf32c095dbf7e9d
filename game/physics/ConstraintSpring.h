#pragma once

#include "game/physics/ConstraintStick.h"

namespace VerletPhysics {

/// A stick that corrects only a part of its error in each substep.
class ConstraintSpring : public ConstraintStick {
public:
    ConstraintSpring(Particle& first, Particle& second, double stiffness = 36, Acts acts = Acts::Always)
        : ConstraintStick(first, second, acts), stiffness(stiffness) {}

    void Satisfy(double dt) override {
        if (isActing()) Correct(stiffness * dt);
    }
    /// The same, always, on copies of the particles' positions.
    void Satisfy(Vector2d& position0, Vector2d& position1, double dt) {
        Correct(position0, position1, stiffness * dt);
    }

    double stiffness;  ///< share of the error corrected per second
};

}  // namespace VerletPhysics
