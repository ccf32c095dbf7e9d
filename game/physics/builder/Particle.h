#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

namespace VerletPhysics {
struct Particle;
}

namespace VerletBuilder {

/// Marks a place where a model has a particle.
class Particle : public Engine::Component {
public:
    void OnFrame() override;

    double weight = 1;
    VerletPhysics::Particle* physicsParticle = nullptr;  ///< set by the builder

    ENGINE_DESCRIBE(Particle, (Engine::Component), weight)
};

}  // namespace VerletBuilder
