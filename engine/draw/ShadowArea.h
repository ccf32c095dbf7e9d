#pragma once

#include "engine/math/Vector.h"

#include <glm/mat4x4.hpp>

namespace Engine {

/// The square that one shadow map covers as the sun looks down on it: all that a camera sees between two
/// distances.
struct ShadowArea {
    glm::mat4 toClip;  ///< from the world to the cube that is drawn
    float radius;      ///< half its side in metres

    /// Takes the matrix that leads from what the camera draws to the world, its place and direction, and the
    /// direction to the sun. It moves in whole pixels of a map of the given size, so that the edges of
    /// shadows stand still while the camera moves.
    static ShadowArea Around(const glm::mat4& fromClip, const Vector3& eye, const Vector3& gaze,
                             float nearest, float farthest, const Vector3& toSun, int mapSize);
};

}  // namespace Engine
