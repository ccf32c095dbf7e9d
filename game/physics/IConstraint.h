#pragma once

#include <array>

namespace VerletPhysics {

struct Particle;
class PhysicsObject;

/// A rule that particles must obey: two of them keep their distance, one stays above the ground. It is solved
/// once in every substep by moving particles.
class IConstraint {
public:
    virtual ~IConstraint() = default;

    /// Once before every step; `dt` is the step's length in seconds.
    virtual void BeforePhysicsStep(double /*dt*/) {}
    /// Once in every substep while active; `dt` is the substep's length in seconds.
    virtual void Satisfy(double dt) = 0;

    /// All particles that the constraint reads or moves: up to three, and all of an object. With none given,
    /// nothing else is solved beside it, which costs time.
    struct Involved {
        std::array<Particle*, 3> particles{};
        const PhysicsObject* object = nullptr;
    };
    virtual Involved involved() const { return {}; }

    /// An inactive constraint is not solved. One that is switched on during a step starts with the next one.
    bool isActive = true;
    bool isPlanned = false;  ///< kept by the system: whether its steps include the constraint
};

/// A constraint that is solved after all ordinary ones of its object: contacts with the ground. Switched on
/// during a step, it starts at once.
class IConstraintPrecise : public IConstraint {};

}  // namespace VerletPhysics
