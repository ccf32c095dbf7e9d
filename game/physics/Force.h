#pragma once

#include "game/physics/IForce.h"

namespace VerletPhysics {

/// A force of a given size and direction on one particle.
class Force : public IForce {
public:
    Force() = default;
    explicit Force(Particle& particle) { target = &particle; }
    Force(Particle& particle, const Vector2d& direction, bool appliesOnce = false) : Force(particle) {
        applyOnce = appliesOnce;
        SetDirection(direction);
    }

    double magnitude() const { return size; }
    void SetMagnitude(double magnitude) {
        size = magnitude;
        isDirty = true;
    }
    /// Only the direction of this vector matters, not its length.
    const Vector2d& direction() const { return way; }
    void SetDirection(const Vector2d& direction) {
        way = direction;
        isDirty = true;
    }

    void Apply() override {
        if (!target) return;
        if (isDirty && way.lengthSquared() != 0) {
            vector = way.WithLength(size);
            isDirty = false;
        }
        target->ApplyForce(vector);
    }

    void Reset() override {
        size = 0;
        way = vector = {};
        isDirty = true;
    }

private:
    double size = 0;
    Vector2d way;
    Vector2d vector;  ///< the force itself, as of the last change that was applied
    bool isDirty = true;
};

}  // namespace VerletPhysics
