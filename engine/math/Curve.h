#pragma once

#include <vector>

#include <boost/describe/class.hpp>

namespace Engine {

/// A smooth curve of a value over time, through keys. Before its first and after its last key it keeps their
/// values.
struct Curve {
    struct Key {
        float time = 0;
        float value = 0;
        float inTangent = 0;   ///< slope just before the key
        float outTangent = 0;  ///< slope just behind it
        BOOST_DESCRIBE_CLASS(Key, (), (time, value, inTangent, outTangent), (), ())
    };

    std::vector<Key> keys;  ///< by rising time

    /// The value at a time; 0 without keys.
    float Evaluate(float time) const;

    BOOST_DESCRIBE_CLASS(Curve, (), (keys), (), ())
};

}  // namespace Engine
