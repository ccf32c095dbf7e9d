#pragma once

#include "engine/math/Quaternion.h"

#include <cmath>

namespace VectorExt {

/// The turn about the view axis that takes right to the direction of a vector.
inline Engine::Quaternion ToRotation(const Engine::Vector2& v) {
    return Engine::AngleAxis(glm::degrees(std::atan2(v.y, v.x)), {0, 0, 1});
}

/// The vector turned from right to up.
inline Engine::Vector2 Rotate(const Engine::Vector2& v, float radians) {
    const float cos = std::cos(radians), sin = std::sin(radians);
    return {cos * v.x - sin * v.y, sin * v.x + cos * v.y};
}

}  // namespace VectorExt
