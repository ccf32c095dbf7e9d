#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Colour.h"

#include <vector>

namespace Engine {

/// Colours over time, blended evenly between keys; opacity has keys of its own. Beyond its outer keys it
/// keeps their values.
struct Gradient {
    struct ColourKey {
        float time = 0;
        Colour colour;  ///< its opacity does not count
        ENGINE_DESCRIBE(ColourKey, (), time, colour)
    };
    struct AlphaKey {
        float time = 0;
        float alpha = 1;
        ENGINE_DESCRIBE(AlphaKey, (), time, alpha)
    };

    std::vector<ColourKey> colourKeys;  ///< by rising time; white without keys
    std::vector<AlphaKey> alphaKeys;    ///< by rising time; opaque without keys

    Colour Evaluate(float time) const;

    ENGINE_DESCRIBE(Gradient, (), colourKeys, alphaKeys)
};

}  // namespace Engine
