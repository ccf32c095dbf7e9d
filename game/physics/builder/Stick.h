#pragma once

#include "game/physics/builder/Particle.h"

namespace VerletPhysics {
class ConstraintStick;
}

namespace VerletBuilder {

/// Marks a stick, spring or damper between two particles of a model.
class Stick : public Engine::Component {
public:
    static constexpr double maxStiffness = 10;  ///< from here on it is rigid

    void Init(Particle& first, Particle& second) {
        stiffness = maxStiffness;
        damping = 0;
        particle1 = first;
        particle2 = second;
    }

    bool isSpring() const { return stiffness < maxStiffness; }
    bool isDamper() const { return damping > 0; }

    double stiffness = 0;
    double damping = 0;
    bool pulling = true;  ///< acts while the particles are too far apart
    bool pushing = true;  ///< acts while they are too near
    Engine::Ref<Particle> particle1;
    Engine::Ref<Particle> particle2;
    VerletPhysics::ConstraintStick* physicsStick = nullptr;  ///< set by the builder

    ENGINE_DESCRIBE(Stick, (Engine::Component), stiffness, damping, pulling, pushing, particle1, particle2)
};

}  // namespace VerletBuilder
