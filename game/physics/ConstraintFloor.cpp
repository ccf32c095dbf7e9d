/*
 * Bounces particles and rigid wheels off a level height by exchanging current and previous y;
 * sideways motion stays.
 */
#include "game/physics/ConstraintFloor.h"

#include "game/physics/Wheel.h"

#include <utility>

namespace VerletPhysics {

void ConstraintFloor::Satisfy(double) {
    for (Particle* particle : particles) {
        if (particle->position.y >= y) continue;
        std::swap(particle->position.y, particle->oldPosition.y);  // turns its vertical motion around
        particle->position.y += 0.01;
    }
    for (Wheel* wheel : wheels) {
        Particle& center = *wheel->center;
        if (center.position.y - wheel->radius >= y) continue;
        // Must come before the swap, while the difference still is the fall: dropping by 0.2 turns
        // the wheel by -0.02.
        wheel->angle += (center.position.y - center.oldPosition.y) * 0.1;
        std::swap(center.position.y, center.oldPosition.y);
    }
}

}  // namespace VerletPhysics
