#pragma once

#include "engine/math/Portable.h"
#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <string>

namespace VerletPhysics {

/// A joint that bends to one side only: keeps its middle particle from the left side of the line from part1
/// to part2. It is inactive until its owner switches it on.
class Constraint180 : public IConstraint {
public:
    Constraint180(Particle& part1, Particle& middle, Particle& part2)
        : part1(&part1), middle(&middle), part2(&part2) {
        isActive = false;
    }

    void Satisfy(double) override {
        const Vector2d line = part2->position - part1->position;
        const Vector2d arm = middle->position - part1->position;
        const double side = line.y * arm.x - line.x * arm.y;
        if (side >= 0) return;
        const double share = side / line.lengthSquared();
        middle->position += Vector2d(-line.y, line.x) * share;
    }

    Involved involved() const override { return {{part1, middle, part2}}; }

    Vector2d translation() const { return middle->position; }
    double orientation() const {
        const Vector2d line = part2->position - part1->position;
        return -Engine::Atan2(line.y, line.x);
    }

    Particle* part1;
    Particle* middle;
    Particle* part2;
    std::string name;
};

}  // namespace VerletPhysics
