#pragma once

#include "engine/math/Ease.h"
#include "engine/math/Vector.h"

#include <vector>

namespace Engine {

/// How something of up to four numbers changes over time, through keys.
struct KeyFrames {
    struct Key {
        float time = 0;            ///< in seconds
        Vector4 value{0};          ///< the unused ones are 0
        Ease ease = Ease::Linear;  ///< on the way to this key
    };
    enum class Kind {
        Numbers,
        Angles,    ///< three in degrees, as FromEulerAngles takes them; may turn more than once
        Rotations  ///< the x, y, z and w of a Quaternion
    };

    std::vector<Key> keys;  ///< by rising time
    Kind kind = Kind::Numbers;

    /// The value at a time; angles come as a rotation. Before the first key it is on its way from `start` to
    /// it, behind the last one it stays.
    Vector4 Evaluate(float time, const Vector4& start) const;

    /// The value between two: the first at share 0, the second at 1. Rotations take the shorter turn.
    static Vector4 Mix(const Vector4& from, const Vector4& to, float share, bool areRotations);
};

}  // namespace Engine
