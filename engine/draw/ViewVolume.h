#pragma once

#include "engine/math/Bounds.h"

#include <array>

namespace Engine {

/// All that a camera can see: the space between six planes.
class ViewVolume {
public:
    /// Takes the matrix from the world to the cube that is drawn.
    explicit ViewVolume(const glm::mat4& toClip);

    /// The part between two distances from an eye that looks in a direction.
    ViewVolume Between(const Vector3& eye, const Vector3& gaze, float nearest, float farthest) const;

    /// Whether it may see something of a box, or of the way that the box goes when it is moved.
    bool Meets(const Bounds& box, const Vector3& way = Vector3(0)) const;

private:
    std::array<Vector4, 6> planes;  ///< a place inside gives no negative product with any; the last two are
                                    ///< the nearest and the farthest
};

}  // namespace Engine
