#pragma once

#include "game/physics/ConstraintSpring.h"

namespace VerletPhysics {

/// A spring that also slows the particles' motion along their line.
class ConstraintSpringDamped : public ConstraintSpring {
public:
    ConstraintSpringDamped(Particle& first, Particle& second, double stiffness, double damping)
        : ConstraintSpring(first, second, stiffness), damping(damping) {}

    void Satisfy(double dt) override {
        ConstraintSpring::Satisfy(dt);
        Damp(dt);
    }

    double damping;  ///< share of the relative motion removed per second

protected:
    /// Works on the positions that the spring has just corrected.
    void Damp(double dt) {
        const Vector2d way = delta();
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared == 0) return;
        const Vector2d motion = particle1->motion() - particle0->motion();
        const Vector2d correction = way * (damping * motion.Dot(way) * dt / lengthSquared);
        if (correction.lengthSquared() < smallestCorrectionSquared) return;
        particle0->position += correction * invWeight0;
        particle1->position -= correction * invWeight1;
    }

private:
    static constexpr double smallestCorrectionSquared = 1e-16;
};

/// Acts only while the particles are too far apart.
class ConstraintPullingSpringDamped : public ConstraintSpringDamped {
public:
    using ConstraintSpringDamped::ConstraintSpringDamped;
    void Satisfy(double dt) override {
        const Vector2d way = delta();
        currentLength = way.length();
        if (currentLength - restLength <= 0) return;
        CorrectOneSided(way, currentLength, dt);
        Damp(dt);
    }
};

/// Acts only while the particles are too near.
class ConstraintPushingSpringDamped : public ConstraintSpringDamped {
public:
    using ConstraintSpringDamped::ConstraintSpringDamped;
    void Satisfy(double dt) override {
        const Vector2d way = delta();
        currentLength = way.length();
        if (currentLength - restLength >= 0) return;
        CorrectOneSided(way, currentLength, dt);
        Damp(dt);
    }
};

}  // namespace VerletPhysics
