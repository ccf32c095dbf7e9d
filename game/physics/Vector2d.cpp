/*
 * Logs a division by zero and returns the vector unchanged.
 */
#include "game/physics/Vector2d.h"

#include "engine/core/Log.h"

namespace VerletPhysics {

Vector2d Vector2d::LogDivisionByZero() const {
    Engine::Log::Error("Can't divide by zero");
    return *this;
}

}  // namespace VerletPhysics
