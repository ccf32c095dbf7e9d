#pragma once

#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <array>
#include <string>

namespace VerletPhysics {

/// Two particles whose relative motion is slowed. Dampers follow later changes of the particles' weights.
class ConstraintDamperBase : public IConstraint {
public:
    ConstraintDamperBase(Particle& first, Particle& second) : particles{&first, &second} {}

    Vector2d translation() const { return (particles[0]->position + particles[1]->position) * 0.5; }
    double orientation() const { return -std::atan2(delta().y, delta().x); }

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
class ConstraintAssymetricDamper : public ConstraintDamperBase {
public:
    ConstraintAssymetricDamper(Particle& first, Particle& second, double shorteningDamping,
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
        : ConstraintDamperBase(first, second), stiffness(stiffness), restLength(delta().length()) {}

    void Satisfy(double dt) override {
        const Vector2d way = delta();
        const double a = way.lengthSquared();
        if (a == 0) return;
        const double error = 1 - restLength / std::sqrt(a);
        double change = 0;
        if (way.x * way.x >= zero * zero || way.y * way.y >= zero * zero) {
            const double q = way.Dot(particles[1]->oldPosition - particles[0]->oldPosition);
            // How much the link's length has changed since the last substep, as a share of it.
            change =
                (a + a * error * error + (q - 2 * a) * error - q) / (a + a * error * error - 2 * a * error);
        }
        const double share = change * stiffness * dt * particles[0]->invWeight + 0.5 * error;
        particles[0]->position += way * share;
        particles[1]->position -= way * share;
    }

    double stiffness;
    double restLength;
};

}  // namespace VerletPhysics
