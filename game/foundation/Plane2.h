#pragma once

#include "engine/math/Vector.h"

#include <glm/geometric.hpp>

/// A line in two dimensions: the points p with normal * p + d = 0.
struct Plane2 {
    Engine::Vector2 normal{0};
    float d = 0;

    /// Positive on the side to which the normal points; in metres when that has the length 1.
    float Distance(const Engine::Vector2& point) const { return glm::dot(normal, point) + d; }
};
