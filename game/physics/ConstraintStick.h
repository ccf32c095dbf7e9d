#pragma once

#include "engine/math/Portable.h"
#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <string>

namespace VerletPhysics {

/// When a stick or spring acts: one that does so only when it is too long is a rope, one that does so only
/// when it is too short a strut.
enum class Acts : uint8_t { Always, WhenLonger, WhenShorter };

/// Keeps two particles at one distance, at first the one that they have when it is made. The base of all
/// sticks and springs: each moves both particles along their line, the lighter one more. Two particles at one
/// point have no line; then nothing moves.
///
/// A step of a bike solves 1,600 of these, most of them waiting for the one before. So all that does not need
/// the length is worked out beside its square root.
class ConstraintStick : public IConstraint {
public:
    ConstraintStick(Particle& first, Particle& second, Acts acts = Acts::Always)
        : acts(acts),
          particle0(&first),
          particle1(&second),
          restLength((second.position - first.position).length()),
          invWeight0(first.invWeight),
          invWeight1(second.invWeight),
          share0(first.invWeight / (first.invWeight + second.invWeight)),
          share1(second.invWeight / (first.invWeight + second.invWeight)) {}

    void Satisfy(double) override {
        if (isActing()) Correct(1);
    }
    Involved involved() const override { return {{particle0, particle1}}; }

    /// The middle between the particles, and the negative angle of the line from the first to the second.
    Vector2d translation() const { return (particle0->position + particle1->position) * 0.5; }
    double orientation() const { return -Engine::Atan2(delta().y, delta().x); }

    Acts acts;
    Particle* particle0;
    Particle* particle1;
    double restLength;
    double currentLength = -1;  ///< as last measured
    std::string name;

protected:
    Vector2d delta() const { return particle1->position - particle0->position; }
    bool isActing() const {
        if (acts == Acts::Always) return true;
        const double lengthSquared = delta().lengthSquared();
        return acts == Acts::WhenLonger ? lengthSquared > restLength * restLength
                                        : lengthSquared < restLength * restLength;
    }

    /// Removes a share of the difference to the rest length, from the particles or from copies of their
    /// places.
    void Correct(double share) { Correct(particle0->position, particle1->position, share); }
    void Correct(Vector2d& position0, Vector2d& position1, double share) {
        const Vector2d way = position1 - position0;
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared == 0) return;
        const Vector2d way0 = way * (share * share0);
        const Vector2d way1 = way * (share * share1);
        position0 += way0;
        position1 -= way1;
        KeepApart(position0, position1, way0, way1, lengthSquared, 1 / lengthSquared);
    }

    /// Takes back the part of a correction that would bring the particles nearer than the rest length.
    void KeepApart(Vector2d& position0, Vector2d& position1, const Vector2d& way0, const Vector2d& way1,
                   double lengthSquared, double invLengthSquared) {
        const double restShare = restLength * invLengthSquared;
        const Vector2d rest0 = way0 * restShare;
        const Vector2d rest1 = way1 * restShare;
        currentLength = std::sqrt(lengthSquared);
        position0 -= rest0 * currentLength;
        position1 += rest1 * currentLength;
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

}  // namespace VerletPhysics
