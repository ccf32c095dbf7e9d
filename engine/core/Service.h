#pragma once

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"

namespace Engine {

/// The component of a type that the whole program shares. It begins when somebody first asks for it, and ends
/// with the Application.
template <class T>
T& Service() {
    return Application::Current().helper().object().FindOrAdd<T>();
}

}  // namespace Engine
