#pragma once

#include "game/physics/IConstraint.h"

#include <string>
#include <vector>

namespace VerletPhysics {

struct Particle;
class Wheel;

/// A level floor that throws particles and rigid wheels back up.
class ConstraintFloor : public IConstraint {
public:
    explicit ConstraintFloor(double yPosition) : y(yPosition) {}
    void Satisfy(double dt) override;

    double y;
    std::vector<Particle*> particles;
    std::vector<Wheel*> wheels;
    std::string name;
};

}  // namespace VerletPhysics
