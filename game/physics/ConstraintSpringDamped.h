#pragma once

#include "game/physics/ConstraintSpring.h"

namespace VerletPhysics {

/// A spring that also slows the particles' motion along their line.
class ConstraintSpringDamped : public ConstraintSpring {
public:
    ConstraintSpringDamped(Particle& first, Particle& second, double stiffness, double damping)
        : ConstraintSpring(first, second, stiffness), damping(damping) {}

    void Satisfy(double dt) override { CorrectAndDamp(dt); }

    double damping;  ///< share of the relative motion removed per second

protected:
    /// First the spring moves the particles, then the damper removes a share of the motion that they have by
    /// then. Both act along one line, so they are added up and applied at once:
    ///     after the spring, the way is `way * (1 - s)`, with s = spring * (1 - restLength / length)
    ///     the damper adds   `way * damper * (1 - s - was)`, with was = oldWay * way / length²
    void CorrectAndDamp(double dt) {
        const Vector2d way = delta();
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared == 0) return;
        const double spring = stiffness * dt;
        const double damper = damping * dt;
        const double invLengthSquared = 1 / lengthSquared;
        const double was = way.Dot(particle1->oldPosition - particle0->oldPosition) * invLengthSquared;
        Move(way, lengthSquared, invLengthSquared, spring * (share0 - damper * invWeight0),
             spring * (share1 - damper * invWeight1), damper * (1 - was) * invWeight0,
             damper * (1 - was) * invWeight1);
    }
};

/// Acts only while the particles are too far apart.
class ConstraintPullingSpringDamped : public ConstraintSpringDamped {
public:
    using ConstraintSpringDamped::ConstraintSpringDamped;
    void Satisfy(double dt) override {
        if (isLonger()) CorrectAndDamp(dt);
    }
};

/// Acts only while the particles are too near.
class ConstraintPushingSpringDamped : public ConstraintSpringDamped {
public:
    using ConstraintSpringDamped::ConstraintSpringDamped;
    void Satisfy(double dt) override {
        if (isShorter()) CorrectAndDamp(dt);
    }
};

}  // namespace VerletPhysics
