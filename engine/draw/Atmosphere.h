#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/draw/Texture.h"
#include "engine/math/Colour.h"

#include <memory>
#include <vector>

namespace Engine {

/// The soft light, the sky and the fog of a scene. Of several active ones that a camera sees the first
/// counts; without one the values below hold, which have no fog.
class Atmosphere : public Component {
public:
    /// How thick the air is at a distance, and its colour there.
    struct FogLayer {
        float distance = 0;  ///< metres from the camera
        float share = 0;     ///< 0 for clear air, 1 where nothing can be seen through it
        Colour colour;
        ENGINE_DESCRIBE(FogLayer, (), distance, share, colour)
    };

    Colour skyLight{0.769f, 0.737f, 0.933f, 1};   ///< soft light from above
    Colour groundLight{0.871f, 0.604f, 0.4f, 1};  ///< and from below
    float softStrength = 0.6f;

    Colour horizon{1, 0.902f, 0.776f, 1};  ///< the visible sky from its lower end to its top
    Colour middle{0.639f, 0.824f, 0.831f, 1};
    Colour zenith{0.247f, 0.592f, 0.745f, 1};
    float sunGlow = 0.25f;  ///< how bright the sky is around the sun

    /// Metres before the camera that count for no fog. Below 0 it is as if there were more of them than there
    /// are.
    float clearWay = 0;

    /// By rising distance; between two layers the air changes with the square root of the distance.
    const std::vector<FogLayer>& fog() const { return fogLayers; }
    void SetFog(std::vector<FogLayer> layers);

    /// The fog as a column of pixels from no distance, at the bottom, to the last layer's: its colour and, as
    /// opacity, its share.
    const std::shared_ptr<Texture>& fogRamp() const { return ramp; }

    ENGINE_DESCRIBE(Atmosphere, (Component), skyLight, groundLight, softStrength, horizon, middle, zenith,
                    sunGlow, SetFog)

private:
    std::vector<FogLayer> fogLayers;
    std::shared_ptr<Texture> ramp;
};

}  // namespace Engine
