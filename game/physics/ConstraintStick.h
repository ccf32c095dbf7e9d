#pragma once

#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <string>

namespace VerletPhysics {

/// Keeps two particles at one distance, at first the one that they have when it is made. The base of all
/// sticks and springs: each moves both particles along their line, the lighter one more.
///
/// Two particles at one point have no line; then nothing moves.
class ConstraintStick : public IConstraint {
public:
    ConstraintStick(Particle& first, Particle& second)
        : particle0(&first),
          particle1(&second),
          restLength((second.position - first.position).length()),
          invWeight0(first.invWeight),
          invWeight1(second.invWeight),
          invWeightTotal(first.invWeight + second.invWeight) {}

    void Satisfy(double dt) override;

    /// The middle between the particles, and the negative angle of the line from the first to the second.
    Vector2d translation() const { return (particle0->position + particle1->position) * 0.5; }
    double orientation() const { return -std::atan2(delta().y, delta().x); }

    Particle* particle0;
    Particle* particle1;
    double restLength;
    double currentLength = -1;  ///< as last measured
    std::string name;

protected:
    Vector2d delta() const { return particle1->position - particle0->position; }

    /// Moves the particles towards each other by a share of the way between them, split by their weights.
    void Correct(const Vector2d& way, double share) {
        particle0->position += way * share * invWeight0;
        particle1->position -= way * share * invWeight1;
    }

    // Of the particles as they were when the stick was made: later changes of weight do not reach it.
    double invWeight0;
    double invWeight1;
    double invWeightTotal;
};

inline void ConstraintStick::Satisfy(double) {
    const Vector2d way = delta();
    currentLength = way.length();
    if (currentLength == 0) return;
    Correct(way, (currentLength - restLength) / (currentLength * invWeightTotal));
}

/// Measures the distance and moves nothing.
class ConstraintDummyStick : public ConstraintStick {
public:
    using ConstraintStick::ConstraintStick;
    void Satisfy(double) override { currentLength = delta().length(); }
};

/// A rope: acts only while the particles are too far apart.
class ConstraintPullingStick : public ConstraintStick {
public:
    using ConstraintStick::ConstraintStick;
    void Satisfy(double dt) override {
        if (delta().lengthSquared() - restLength * restLength > 0) ConstraintStick::Satisfy(dt);
    }
};

/// A strut: acts only while the particles are too near.
class ConstraintPushingStick : public ConstraintStick {
public:
    using ConstraintStick::ConstraintStick;
    void Satisfy(double dt) override {
        if (delta().lengthSquared() - restLength * restLength < 0) ConstraintStick::Satisfy(dt);
    }
};

}  // namespace VerletPhysics
