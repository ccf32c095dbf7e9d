#pragma once

#include "engine/data/Describe.h"

#include <vector>

namespace Engine {

/// A smooth curve of a value over time, through keys. Before its first and after its last key it keeps their
/// values.
struct Curve {
    struct Key {
        float time = 0;
        float value = 0;
        float inTangent = 0;   ///< slope just before the key
        float outTangent = 0;  ///< slope just behind it
        ENGINE_DESCRIBE(Key, (), time, value, inTangent, outTangent)
    };

    std::vector<Key> keys;  ///< by rising time

    /// The value at a time; 0 without keys.
    float Evaluate(float time) const;

    ENGINE_DESCRIBE(Curve, (), keys)
};

}  // namespace Engine
