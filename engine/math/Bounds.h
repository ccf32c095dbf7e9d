#pragma once

#include "engine/math/Vector.h"

#include <limits>

#include <glm/common.hpp>
#include <glm/mat4x4.hpp>

namespace Engine {

/// An upright box: its lowest and its highest corner. A new one is empty and encloses nothing.
struct Bounds {
    Vector3 min{std::numeric_limits<float>::max()};
    Vector3 max{std::numeric_limits<float>::lowest()};

    static Bounds FromCentre(const Vector3& centre, const Vector3& size) {
        return {centre - size * 0.5f, centre + size * 0.5f};
    }

    bool isEmpty() const { return min.x > max.x; }
    Vector3 centre() const { return (min + max) * 0.5f; }
    Vector3 size() const { return isEmpty() ? Vector3(0) : max - min; }

    /// Grows until the point, or the other box, lies inside.
    void Enclose(const Vector3& point) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    void Enclose(const Bounds& other) {
        min = glm::min(min, other.min);
        max = glm::max(max, other.max);
    }

    /// The upright box around this one after it was moved and turned.
    Bounds Transformed(const glm::mat4& matrix) const {
        if (isEmpty()) return *this;
        const Vector3 middle(matrix * Vector4(centre(), 1));
        const Vector3 half = size() * 0.5f;
        const Vector3 reach = glm::abs(Vector3(matrix[0])) * half.x + glm::abs(Vector3(matrix[1])) * half.y +
                              glm::abs(Vector3(matrix[2])) * half.z;
        return {middle - reach, middle + reach};
    }

    bool operator==(const Bounds&) const = default;
};

}  // namespace Engine
