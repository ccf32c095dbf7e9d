/*
 * Bakes the fog layers into a texture one pixel wide and 512 high, with the colour and share
 * between two layers mixed for each row.
 */
#include "engine/draw/Atmosphere.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"

#include <cmath>

namespace Engine {

ENGINE_TYPE(Atmosphere)

void Atmosphere::SetFog(std::vector<FogLayer> layers) {
    fogLayers = std::move(layers);
    // Cleared first, so that an empty list leaves no old ramp behind.
    ramp = nullptr;
    if (fogLayers.empty()) return;

    constexpr int height = 512;
    Image image(1, height);
    const float farthest = fogLayers.back().distance;
    for (int y = 0; y < height; ++y) {
        const float root = static_cast<float>(y) / (height - 1);
        // Squaring gives near distances more rows: row 256 lies at only about a quarter of the way
        // to the last layer.
        const float distance = root * root * farthest;
        size_t next = 0;
        while (next + 1 < fogLayers.size() && fogLayers[next].distance < distance) ++next;
        const FogLayer& to = fogLayers[next];
        const FogLayer& from = fogLayers[next ? next - 1 : 0];
        const float way = InverseLerp(std::sqrt(from.distance), std::sqrt(to.distance), std::sqrt(distance));
        Colour colour = Lerp(from.colour, to.colour, way);
        colour.a = Lerp(from.share, to.share, way);
        image.At(0, y) = colour.ToBytes();
    }
    ramp = std::make_shared<Texture>(std::move(image));
    ramp->hasMipmaps = false;
}

}  // namespace Engine
