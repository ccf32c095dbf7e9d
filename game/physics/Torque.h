#pragma once

#include "game/physics/IForce.h"

namespace VerletPhysics {

/// Pushes a particle sideways around a centre, which feels nothing of it. Positive torque turns it
/// counter-clockwise.
class Torque : public IForce {
public:
    Torque() = default;
    Torque(Particle& particle, const Particle& centerParticle) : center(&centerParticle) {
        target = &particle;
    }

    void Apply() override {
        if (!target || !center) return;
        const Vector2d arm = center->position - target->position;
        const double armSquared = arm.lengthSquared();
        if (armSquared == 0) return;  // no direction to push in
        const double share = magnitude / armSquared;
        direction = {arm.y * share, -arm.x * share};
        target->ApplyForce(direction);
    }

    void Reset() override { magnitude = 0; }

    double magnitude = 0;
    const Particle* center = nullptr;
    Vector2d direction;  ///< the force last applied
};

}  // namespace VerletPhysics
