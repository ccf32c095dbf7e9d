/*
 * Finds the keys around a time, eases the share of the way between them and mixes their values. A
 * rotation travels in a Vector4 as x, y, z, w, while a Quaternion is built with w first.
 */
#include "engine/math/KeyFrames.h"

#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"

#include <algorithm>

namespace Engine {
namespace {

Vector4 ToVector(const Quaternion& rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

Quaternion ToRotation(const Vector4& value) {
    return {value.w, value.x, value.y, value.z};
}

}  // namespace

Vector4 KeyFrames::Mix(const Vector4& from, const Vector4& to, float share, bool areRotations) {
    // Unclamped, since an ease such as BackIn gives shares below 0.
    if (!areRotations) return LerpUnclamped(from, to, share);
    return ToVector(SlerpUnclamped(ToRotation(from), ToRotation(to), share));
}

Vector4 KeyFrames::Evaluate(float time, const Vector4& start) const {
    const auto result = [this](const Vector4& value) {
        return kind == Kind::Angles ? ToVector(FromEulerAngles(Vector3(value))) : value;
    };
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.end()) return keys.empty() ? start : result(keys.back().value);
    // For angles `start` already is a rotation, so the key becomes one before the mix.
    if (next == keys.begin())
        return Mix(start, result(next->value), Apply(next->ease, time / next->time), kind != Kind::Numbers);
    const Key& last = next[-1];
    const float share = Apply(next->ease, (time - last.time) / (next->time - last.time));
    // Angles are mixed as degrees and turned into a rotation afterwards, which keeps long turns:
    // from 0 to 720, share 0.25 gives 180.
    return result(Mix(last.value, next->value, share, kind == Kind::Rotations));
}

}  // namespace Engine
