/*
 * Expands ENGINE_TYPE for the Light component, once, in a source file.
 */
#include "engine/draw/Light.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

namespace Engine {

ENGINE_TYPE(Light)

}  // namespace Engine
