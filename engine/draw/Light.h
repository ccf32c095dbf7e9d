#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"

namespace Engine {

/// The sun: shines along its object's forward axis on everything that the same cameras see. Of several active
/// ones the first counts; without one there is no sun.
class Light : public Component {
public:
    Colour colour{1, 0.863f, 0.651f, 1};
    float strength = 1.5f;
    float shadowStrength = 1;    ///< 0 for a light without shadows
    float shadowDistance = 160;  ///< metres from the camera up to which things have shadows

    ENGINE_DESCRIBE(Light, (Component), colour, strength, shadowStrength, shadowDistance)
};

}  // namespace Engine
