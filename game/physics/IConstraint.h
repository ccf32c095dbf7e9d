#pragma once

namespace VerletPhysics {

/// A rule that particles must obey: two of them keep their distance, one stays above the ground. It is solved
/// once in every substep by moving particles.
class IConstraint {
public:
    virtual ~IConstraint() = default;

    /// Once before every step; `dt` is the step's length in seconds.
    virtual void BeforePhysicsStep(double /*dt*/) {}
    /// Once in every substep while active; `dt` is the substep's length in seconds.
    virtual void Satisfy(double dt) = 0;

    bool isActive = true;
};

/// A constraint that is solved after all ordinary ones of its object: contacts with the ground.
class IConstraintPrecise : public IConstraint {};

}  // namespace VerletPhysics
