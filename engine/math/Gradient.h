#pragma once

#include "engine/math/Colour.h"

#include <vector>

namespace Engine {

/// Colours over time, blended evenly between keys; opacity has keys of its own. Beyond its outer keys it
/// keeps their values.
struct Gradient {
    struct ColourKey {
        float time;
        Colour colour;  ///< its opacity does not count
    };
    struct AlphaKey {
        float time;
        float alpha;
    };

    std::vector<ColourKey> colourKeys;  ///< by rising time; white without keys
    std::vector<AlphaKey> alphaKeys;    ///< by rising time; opaque without keys

    Colour Evaluate(float time) const;
};

}  // namespace Engine
