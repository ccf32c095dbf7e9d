#pragma once

#include "engine/math/Vector.h"

#include <glm/gtc/quaternion.hpp>

namespace Engine {

/// A rotation. `rotation * vector` turns a vector; `a * b` turns by b first, then by a. All angles are in
/// degrees. A positive turn about z takes right (x) to up (y).
using Quaternion = glm::quat;

Quaternion AngleAxis(float degrees, const Vector3& axis);

/// The rotation that turns by the angles about z, then x, then y, and back: each angle from 0 up to 360.
Quaternion FromEulerAngles(const Vector3& degrees);
Vector3 ToEulerAngles(const Quaternion& rotation);

/// Takes z (away from the camera) to the direction and y as near to `up` as can be; no turn for a zero
/// direction.
Quaternion LookRotation(const Vector3& direction, const Vector3& up = {0, 1, 0});

/// The shortest turn that takes one direction to another.
Quaternion ShortestTurn(const Vector3& from, const Vector3& to);

/// The angle of the shorter turn from one rotation to the other: 0 to 180.
float AngleBetween(const Quaternion& from, const Quaternion& to);

/// The rotation on the shorter turn between two: the first at factor 0, the second at 1. Slerp keeps the
/// factor within 0 and 1.
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float factor);
Quaternion SlerpUnclamped(const Quaternion& from, const Quaternion& to, float factor);
/// Blends two vectors by turning the first towards the second while its length changes evenly. The factor is
/// kept within 0 and 1.
Vector3 Slerp(const Vector3& from, const Vector3& to, float factor);

}  // namespace Engine
