#pragma once

#include "game/physics/ConstraintStick.h"

namespace VerletPhysics {

/// A stick that corrects only a part of its error in each substep.
class ConstraintSpring : public ConstraintStick {
public:
    ConstraintSpring(Particle& first, Particle& second, double stiffness = 36)
        : ConstraintStick(first, second), stiffness(stiffness) {}

    void Satisfy(double dt) override {
        const Vector2d way = delta();
        currentLength = way.length();
        if (currentLength == 0) return;
        Correct(way, stiffness * ((currentLength - restLength) / (currentLength * invWeightTotal)) * dt);
    }

    double stiffness;  ///< share of the error corrected per second

protected:
    /// The correction of the springs that only pull or only push.
    void CorrectOneSided(const Vector2d& way, double length, double dt) {
        if (length != 0) Correct(way, (length - restLength) * stiffness * dt / (length * invWeightTotal));
    }
};

/// Acts only while the particles are too far apart.
class ConstraintPullingSpring : public ConstraintSpring {
public:
    using ConstraintSpring::ConstraintSpring;
    void Satisfy(double dt) override {
        const Vector2d way = delta();
        if (way.lengthSquared() - restLength * restLength > 0)
            CorrectOneSided(way, currentLength = way.length(), dt);
    }
};

/// Acts only while the particles are too near.
class ConstraintPushingSpring : public ConstraintSpring {
public:
    using ConstraintSpring::ConstraintSpring;
    void Satisfy(double dt) override {
        const Vector2d way = delta();
        if (way.lengthSquared() - restLength * restLength < 0)
            CorrectOneSided(way, currentLength = way.length(), dt);
    }
};

}  // namespace VerletPhysics
