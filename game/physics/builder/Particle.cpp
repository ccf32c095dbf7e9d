/*
 * Logs an error, with the object's name, for as long as a particle's weight is exactly 0.
 */
#include "game/physics/builder/Particle.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

namespace VerletBuilder {

void Particle::OnFrame() {
    if (weight == 0) Engine::Log::Error("Weight of particle " + object().name + " cannot be 0");
}

ENGINE_TYPE(Particle)

}  // namespace VerletBuilder
