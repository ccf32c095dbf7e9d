#pragma once

#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <string>

namespace VerletPhysics {

/// Keeps two particles at one distance, at first the one that they have when it is made. The base of all
/// sticks and springs: each moves both particles along their line, the lighter one more. Two particles at one
/// point have no line; then nothing moves.
///
/// A step of a bike solves 1,600 of these, most of them waiting for the one before. So all that does not need
/// the length is worked out beside its square root.
class ConstraintStick : public IConstraint {
public:
    ConstraintStick(Particle& first, Particle& second)
        : particle0(&first),
          particle1(&second),
          restLength((second.position - first.position).length()),
          invWeight0(first.invWeight),
          invWeight1(second.invWeight),
          share0(first.invWeight / (first.invWeight + second.invWeight)),
          share1(second.invWeight / (first.invWeight + second.invWeight)) {}

    void Satisfy(double) override { Correct(1); }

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
    bool isLonger() const { return delta().lengthSquared() > restLength * restLength; }
    bool isShorter() const { return delta().lengthSquared() < restLength * restLength; }

    /// Removes a share of the difference to the rest length.
    void Correct(double share) {
        const Vector2d way = delta();
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared == 0) return;
        Move(way, lengthSquared, 1 / lengthSquared, share * share0, share * share1, 0, 0);
    }

    /// Moves each particle towards the other by a part of their difference to the rest length, and by a part
    /// of the whole way.
    void Move(const Vector2d& way, double lengthSquared, double invLengthSquared, double part0, double part1,
              double way0, double way1) {
        const double restShare = restLength * invLengthSquared;
        const Vector2d start0 = particle0->position + way * (part0 + way0);
        const Vector2d start1 = particle1->position - way * (part1 + way1);
        const Vector2d rest0 = way * (part0 * restShare);
        const Vector2d rest1 = way * (part1 * restShare);
        currentLength = std::sqrt(lengthSquared);
        particle0->position = start0 - rest0 * currentLength;
        particle1->position = start1 + rest1 * currentLength;
    }

    // Of the particles as they were when the stick was made: later changes of weight do not reach it.
    double invWeight0;
    double invWeight1;
    double share0;  ///< of a correction, by weight
    double share1;
};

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
    void Satisfy(double) override {
        if (isLonger()) Correct(1);
    }
};

/// A strut: acts only while the particles are too near.
class ConstraintPushingStick : public ConstraintStick {
public:
    using ConstraintStick::ConstraintStick;
    void Satisfy(double) override {
        if (isShorter()) Correct(1);
    }
};

}  // namespace VerletPhysics
