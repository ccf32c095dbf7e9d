#pragma once

#include "engine/math/Colour.h"

#include <vector>

#include <boost/describe/class.hpp>

namespace Engine {

/// Colours over time, blended evenly between keys; opacity has keys of its own. Beyond its outer keys it
/// keeps their values.
struct Gradient {
    struct ColourKey {
        float time = 0;
        Colour colour;  ///< its opacity does not count
        BOOST_DESCRIBE_CLASS(ColourKey, (), (time, colour), (), ())
    };
    struct AlphaKey {
        float time = 0;
        float alpha = 1;
        BOOST_DESCRIBE_CLASS(AlphaKey, (), (time, alpha), (), ())
    };

    std::vector<ColourKey> colourKeys;  ///< by rising time; white without keys
    std::vector<AlphaKey> alphaKeys;    ///< by rising time; opaque without keys

    Colour Evaluate(float time) const;

    BOOST_DESCRIBE_CLASS(Gradient, (), (colourKeys, alphaKeys), (), ())
};

}  // namespace Engine
