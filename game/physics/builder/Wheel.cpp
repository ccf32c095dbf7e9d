/*
 * Logs an error, with the object's name, for as long as a wheel's radius is exactly 0.
 */
#include "game/physics/builder/Wheel.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

namespace VerletBuilder {

void Wheel::OnFrame() {
    if (radius == 0) Engine::Log::Error("Radius of wheel " + object().name + " cannot be 0");
}

ENGINE_TYPE(Wheel)

}  // namespace VerletBuilder
