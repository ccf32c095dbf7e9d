/*
 * Hands out the scene object that the current application's helper sits on.
 */
#include "engine/data/Service.h"

#include "engine/core/Application.h"

namespace Engine {

SceneObject& Detail::HelperObject() {
    return Application::Current().helper().object();
}

}  // namespace Engine
