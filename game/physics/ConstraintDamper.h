#pragma once

#include "engine/math/Portable.h"
#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <array>
#include <string>

namespace VerletPhysics {

/// Two particles whose relative motion is slowed. Dampers follow later changes of the particles' weights.
class ConstraintDamperBase : public IConstraint {
public:
    ConstraintDamperBase(Particle& first, Particle& second) : particles{&first, &second} {}

    Involved involved() const override { return {{particles[0], particles[1]}}; }

    Vector2d translation() const { return (particles[0]->position + particles[1]->position) * 0.5; }
    double orientation() const { return -Engine::Atan2(delta().y, delta().x); }

    std::array<Particle*, 2> particles;
    std::string name;

protected:
    static constexpr double zero = 1e-8;

    Vector2d delta() const { return particles[1]->position - particles[0]->position; }
    Vector2d relativeMotion() const { return particles[1]->motion() - particles[0]->motion(); }

    void Correct(const Vector2d& correction) {
        if (correction.lengthSquared() < zero * zero) return;
        particles[0]->position += correction * particles[0]->invWeight;
        particles[1]->position -= correction * particles[1]->invWeight;
    }
};

/// Slows the motion along the particles' line.
class ConstraintDamper : public ConstraintDamperBase {
public:
    ConstraintDamper(Particle& first, Particle& second, double stiffness)
        : ConstraintDamperBase(first, second), stiffness(stiffness) {}

    void Satisfy(double dt) override {
        const Vector2d way = delta();
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared > zero) Correct(way * (stiffness * way.Dot(relativeMotion()) * dt / lengthSquared));
    }

    double stiffness;  ///< share of the relative motion removed per second
};

/// The same with one strength while the particles come nearer and another while they part.
class ConstraintAsymmetricDamper : public ConstraintDamperBase {
public:
    ConstraintAsymmetricDamper(Particle& first, Particle& second, double shorteningDamping,
                               double lengtheningDamping)
        : ConstraintDamperBase(first, second),
          shorteningDamping(shorteningDamping),
          lengtheningDamping(lengtheningDamping) {}

    void Satisfy(double dt) override {
        const Vector2d way = delta();
        if (way.lengthSquared() <= zero) return;
        const Vector2d direction = way.Divide(way.length());
        const double speed = relativeMotion().Dot(direction);
        Correct(direction * (speed * (speed < 0 ? shorteningDamping : lengtheningDamping) * dt));
    }

    double shorteningDamping;
    double lengtheningDamping;
};

/// The links of a soft wheel's rim: a stick that splits its correction evenly, whatever the weights, and
/// slows the change of its length.
class ConstraintStickDamper : public ConstraintDamperBase {
public:
    ConstraintStickDamper(Particle& first, Particle& second, double stiffness)
        : ConstraintDamperBase(first, second),
          stiffness(stiffness),
          restLength(delta().length()),
          invRestLength(1 / restLength) {}

    void Satisfy(double dt) override { Satisfy(particles[0]->position, particles[1]->position, dt); }
    /// The same on copies of the particles' positions.
    void Satisfy(Vector2d& position0, Vector2d& position1, double dt) const {
        const Vector2d way = position1 - position0;
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared == 0) return;
        // Half of the error on either side, and of the change since the last substep what the stiffness says:
        //     0.5 * (1 - restLength / length) + slowing * (1 - way * oldWay / (length * restLength))
        const double slowing = stiffness * dt * particles[0]->invWeight;
        const double old = way.Dot(particles[1]->oldPosition - particles[0]->oldPosition);
        const Vector2d whole = way * (0.5 + slowing);
        const Vector2d rest = way * (0.5 * restLength + slowing * invRestLength * old) * (1 / lengthSquared);
        const Vector2d start0 = position0 + whole;
        const Vector2d start1 = position1 - whole;
        const double length = std::sqrt(lengthSquared);
        position0 = start0 - rest * length;
        position1 = start1 + rest * length;
    }

    double stiffness;
    const double restLength;

private:
    double invRestLength;
};

}  // namespace VerletPhysics
