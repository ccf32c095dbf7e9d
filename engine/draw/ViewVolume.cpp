/*
 * Tests boxes against six planes that come from a camera's matrix. Only the signs of the products
 * count, so the planes need no common length.
 */
#include "engine/draw/ViewVolume.h"

#include <algorithm>

#include <glm/matrix.hpp>

namespace Engine {

ViewVolume::ViewVolume(const glm::mat4& toClip) {
    const glm::mat4 rows = glm::transpose(toClip);
    for (int axis = 0; axis < 3; ++axis) {
        planes[static_cast<size_t>(2 * axis)] = rows[3] + rows[axis];
        planes[static_cast<size_t>(2 * axis + 1)] = rows[3] - rows[axis];
    }
}

ViewVolume ViewVolume::Between(const Vector3& eye, const Vector3& gaze, float nearest, float farthest) const {
    ViewVolume part = *this;
    const float start = glm::dot(eye, gaze);
    // The gaze must have length 1 for these to be distances. With start 10, nearest 2 and farthest
    // 5, places from 12 to 15 along it remain.
    part.planes[4] = Vector4(gaze, -start - nearest);
    part.planes[5] = Vector4(-gaze, start + farthest);
    return part;
}

// Each plane is tested alone, so a box outside near an edge may still pass, but a no is certain.
bool ViewVolume::Meets(const Bounds& box, const Vector3& way) const {
    // For each plane only the corner counts that lies farthest inside.
    return std::ranges::all_of(planes, [&](const Vector4& plane) {
        const Vector3 normal(plane);
        const Vector3 corner = glm::mix(box.min, box.max, glm::greaterThan(normal, Vector3(0)));
        return glm::dot(normal, corner) + plane.w + std::max(glm::dot(normal, way), 0.0f) >= 0;
    });
}

}  // namespace Engine
