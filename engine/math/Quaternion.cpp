/*
 * Builds, takes apart, measures and blends rotations, with degrees outside and radians within.
 * Where directions on one line leave no axis to turn about, Perpendicular supplies one.
 */
#include "engine/math/Quaternion.h"

#include "engine/math/Scalar.h"

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>

namespace Engine {
namespace {

// Some direction at a right angle to a vector.
Vector3 Perpendicular(const Vector3& vector) {
    // The axis belongs to the smaller of x and y, so the vector cannot lie along it and only a
    // zero vector gives a zero product.
    const Vector3 axis = std::abs(vector.x) < std::abs(vector.y) ? Vector3(1, 0, 0) : Vector3(0, 1, 0);
    return Normalize(glm::cross(vector, axis));
}

float AngleBetween(const Vector3& a, const Vector3& b) {
    // Both terms grow alike with the lengths, so the vectors need not have length 1. Near 0 and
    // 180 this keeps digits that an arc cosine would lose.
    return glm::degrees(std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b)));
}

}  // namespace

Quaternion AngleAxis(float degrees, const Vector3& axis) {
    return glm::angleAxis(glm::radians(degrees), Normalize(axis));
}

Quaternion FromEulerAngles(const Vector3& degrees) {
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) *
           AngleAxis(degrees.z, {0, 0, 1});
}

Vector3 ToEulerAngles(const Quaternion& rotation) {
    const glm::mat3 axes = glm::mat3_cast(rotation);  // what x, y and z turn into
    // The third column is (sin y cos x, -sin x, cos y cos x). This root is not negative, so x
    // comes out within -90 to 90 before it is wrapped.
    const float cosX = std::hypot(axes[2].x, axes[2].z);
    Vector3 radians(std::atan2(-axes[2].y, cosX), 0, 0);
    if (cosX > 1e-5f) {
        radians.y = std::atan2(axes[2].x, axes[2].z);
        radians.z = std::atan2(axes[0].y, axes[1].y);
    } else {  // turns about y and z are the same then
        // z stays 0 and y takes the whole turn.
        radians.y = std::atan2(-axes[0].z, axes[0].x);
    }
    Vector3 degrees;
    for (int i = 0; i < 3; ++i) {
        degrees[i] = Repeat(glm::degrees(radians[i]), 360);
        // A tiny negative angle plus 360 can round to 360 itself.
        if (degrees[i] == 360) degrees[i] = 0;
    }
    return degrees;
}

Quaternion LookRotation(const Vector3& direction, const Vector3& up) {
    const Vector3 forward = Normalize(direction);
    if (forward == Vector3(0)) return {1, 0, 0, 0};
    Vector3 right = Normalize(glm::cross(up, forward));
    if (right == Vector3(0)) right = Perpendicular(forward);
    return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Quaternion ShortestTurn(const Vector3& from, const Vector3& to) {
    const Vector3 start = Normalize(from), end = Normalize(to);
    const float cosine = glm::dot(start, end);
    if (cosine < -0.999999f) return Quaternion(0, Perpendicular(start));
    // 1 + cosine and the sine in the cross product stand to each other as cosine and sine of half
    // the angle: at 90 degrees 1 to 1, so 45. Near 180 both vanish, hence the half turn above.
    return glm::normalize(Quaternion(1 + cosine, glm::cross(start, end)));
}

float AngleBetween(const Quaternion& from, const Quaternion& to) {
    const Quaternion turn = glm::inverse(from) * to;
    // A quaternion and its negative are the same rotation; the absolute w picks the turn of at
    // most 180 degrees.
    return glm::degrees(2 * std::atan2(glm::length(Vector3(turn.x, turn.y, turn.z)), std::abs(turn.w)));
}

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float factor) {
    return SlerpUnclamped(from, to, std::clamp(factor, 0.0f, 1.0f));
}

Quaternion SlerpUnclamped(const Quaternion& from, const Quaternion& to, float factor) {
    return glm::slerp(from, to, factor);
}

Vector3 Slerp(const Vector3& from, const Vector3& to, float factor) {
    const float fromLength = glm::length(from), toLength = glm::length(to);
    if (fromLength == 0 || toLength == 0) return Lerp(from, to, factor);
    Vector3 axis = Normalize(glm::cross(from, to));
    if (axis == Vector3(0)) axis = Perpendicular(from);
    const float angle = Lerp(0.0f, AngleBetween(from, to), factor);
    return AngleAxis(angle, axis) * from * (Lerp(fromLength, toLength, factor) / fromLength);
}

}  // namespace Engine
