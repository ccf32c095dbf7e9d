#pragma once

#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

namespace VerletPhysics {

/// A pin: holds a particle at a point. A particle that is let go starts with the motion of its last substep.
class ConstraintPosition : public IConstraint {
public:
    ConstraintPosition(const Vector2d& position, Particle& particle)
        : position(position), particle(&particle) {}
    void Satisfy(double) override { particle->position = position; }

    Vector2d position;
    Particle* particle;
};

/// An upright wall that a particle cannot pass: it stays left of a right wall and right of a left one.
class ConstraintVerticalWall : public IConstraint {
public:
    ConstraintVerticalWall(double xPosition, Particle& particle, bool isRightWall)
        : xPosition(xPosition), particle(&particle), isRightWall(isRightWall) {}
    void Satisfy(double) override {
        const bool isBeyond =
            isRightWall ? particle->position.x > xPosition : particle->position.x < xPosition;
        if (isBeyond) particle->position.x = xPosition;
    }

    double xPosition;
    Particle* particle;
    bool isRightWall;
};

}  // namespace VerletPhysics
