#pragma once

#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace Engine {

/// Single-precision vectors. In the world x runs along the track, y up and z away from the camera.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;

/// The vector with length 1; a zero vector stays zero.
template <class Vector>
Vector Normalize(const Vector& vector) {
    const float length = glm::length(vector);
    return length > 0 ? vector / length : vector;
}

}  // namespace Engine
