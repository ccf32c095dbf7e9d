#pragma once

#include <string_view>

namespace Engine::Layers {

/// A scene object stands on one of these layers (SceneObject::layer).
constexpr int count = 32;

/// The number of a layer by name. "Default" is 0; every other name takes the next free number when it is
/// first asked for.
int Find(std::string_view name);
std::string_view Name(int layer);

}  // namespace Engine::Layers
