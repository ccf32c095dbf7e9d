#pragma once

#include "engine/math/Rect.h"

#include <optional>
#include <vector>

namespace Engine {

class SceneObject;

/// Where an arrow leads on a screen: the number of the place on that side that the eye would go to. What lies
/// straight ahead comes before what is nearer, but aside. None when that side is empty. All places are in
/// canvas units; (1, 0) is to the right.
std::optional<size_t> FindNeighbour(const Rect& from, const Vector2& direction,
                                    const std::vector<Rect>& places);

/// What an object with a Rectangle covers of the screen, in pixels; its canvas is seen.
Rect PlaceOnScreen(const SceneObject& object);

}  // namespace Engine
