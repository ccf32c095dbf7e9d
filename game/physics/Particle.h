#pragma once

#include "game/physics/Vector2d.h"

#include <cassert>
#include <string>

namespace VerletPhysics {

/// A point mass. Its velocity is the way from its old position to its position, made in one substep.
/// It belongs to one physics object; constraints and forces of others may point at it.
struct Particle {
    Vector2d position;
    Vector2d oldPosition;   ///< one substep earlier
    Vector2d acceleration;  ///< of the current step: gravity and forces
    double weight = 1;
    double invWeight = 1;  ///< 1 / weight

    /// The positions before the last step and the one before it, kept for those who smooth what they show.
    Vector2d oldPositionLowFrequency;
    Vector2d olderPositionLowFrequency;
    std::string name;
    int depth = 0;  ///< used by the system when it plans a substep

    Particle() = default;
    Particle(const Vector2d& position, double weight) : position(position), oldPosition(position) {
        SetWeight(weight);
    }

    /// Takes over the other's weight and motion, not its name and smoothed positions.
    void Copy(const Particle& other) {
        weight = other.weight;
        invWeight = other.invWeight;
        position = other.position;
        oldPosition = other.oldPosition;
        acceleration = other.acceleration;
    }

    void SetWeight(double newWeight) {
        assert(newWeight > 0 && "ConstraintPosition holds a particle where it is");
        weight = newWeight;
        invWeight = 1 / newWeight;
    }

    /// Adds to the acceleration of the current step.
    void ApplyForce(const Vector2d& force) { acceleration += force * invWeight; }

    Vector2d motion() const { return position - oldPosition; }

    /// Goes on for a substep, keeping a share of its motion.
    void Integrate(double dtSquared, double damp) {
        const Vector2d next = position + (dtSquared * acceleration + damp * motion());
        oldPosition = position;
        position = next;
    }

    /// Moves the particle without changing its velocity.
    void Shift(const Vector2d& offset) {
        position += offset;
        oldPosition += offset;
    }
};

}  // namespace VerletPhysics
