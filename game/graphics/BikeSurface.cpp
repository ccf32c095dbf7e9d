/*
 * Loads the pictures and colours of one bike surface and bakes them into plain images. Load or
 * LoadFrame fills a BikeSurface; Paint then tints the base, lays the decal and the mud over it and
 * stores roughness as opacity, while PaintRelief gives the matching normals. Colours are mixed as
 * linear light and turned back into codes at the end. The mud comes from fixed noise, so the same
 * input gives the same spots.
 */
#include "game/graphics/BikeSurface.h"

#include "engine/draw/LightTable.h"
#include "engine/math/Scalar.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

#include <algorithm>
#include <cmath>

#include <glm/common.hpp>

using namespace Engine;

namespace {

constexpr Colour mudColor{0.25f, 0.1f, 0, 1};
constexpr float mudRoughness = 0.9f;

/// Random numbers from 0 to 1 that change smoothly over a surface.
class Noise {
public:
    // A place at 1 falls on corner number cells and also reads the one after it, hence two more
    // columns than cells.
    explicit Noise(int cells) : scale(static_cast<float>(cells)), columns(static_cast<size_t>(cells) + 2) {
        // The sum x + 57 * y is different for each corner as long as there are at most 57 columns;
        // the grids used here have 11 and 33.
        for (size_t y = 0; y < columns; ++y)
            for (size_t x = 0; x < columns; ++x)
                corners.push_back(glm::fract(std::sin(static_cast<float>(x + 57 * y)) * 43758.5453f));
    }

    // Blends the four corners around a place, whose coordinates must lie from 0 to 1: there is no
    // check before the corners are read. Smoothstep flattens the blend at the cell borders, so no
    // creases show there.
    float At(const Vector2& place) const {
        const Vector2 spot = place * scale;
        const size_t x = static_cast<size_t>(spot.x), y = static_cast<size_t>(spot.y);
        const Vector2 inside = glm::smoothstep(0.0f, 1.0f, spot - Vector2(x, y));
        const float* corner = &corners[y * columns + x];
        return LerpUnclamped(LerpUnclamped(corner[0], corner[1], inside.x),
                             LerpUnclamped(corner[columns], corner[columns + 1], inside.x), inside.y);
    }

private:
    float scale;
    size_t columns;
    std::vector<float> corners;
};

/// How much mud covers a place. More of it covers more places, from below, and covers them better.
float MudAt(const Vector2& place, float dirtiness) {
    // Below lie plain colours, each of which whole pieces of the part have: a spot would cover all of them.
    constexpr float plainHeight = 0.125f;
    if (place.y < plainHeight) return dirtiness / 2;
    static const Noise coarse(9), fine(31);
    const float spots = 0.7f * coarse.At(place) + 0.3f * fine.At(place) + 0.25f * (1 - place.y);
    // Dirtiness lowers the threshold and raises the cover: at 0.25 mud starts where spots exceed
    // 0.85 and covers at most half, at 0.5 it starts at 0.6 and can cover fully.
    return glm::smoothstep(1.1f - dirtiness, 1.4f - dirtiness, spots) * std::min(dirtiness * 2, 1.0f);
}

/// The colour of a decal, or a dark or light one where the paint below is much like it.
Colour StandingOut(const Colour& decal, const Colour& paint) {
    constexpr Colour dark{0.17f, 0.14f, 0.19f}, light{1, 0.95f, 0.86f};
    constexpr float least = 0.35f;
    const auto brightness = [](const Colour& colour) {
        return 0.3f * colour.r + 0.59f * colour.g + 0.11f * colour.b;
    };
    // A decal of brightness 0.8 on paint of 0.6 differs by only 0.2, so it turns dark. The dark
    // colour has a brightness of about 0.15 and the light one 0.96, which keeps either at least
    // 0.34 from the paint it is chosen for.
    if (std::abs(brightness(decal) - brightness(paint)) >= least) return decal;
    return brightness(paint) > 0.5f ? dark : light;
}

}  // namespace

// The part is taken by value, so the coroutine keeps its own copy while it waits. The index must
// be a valid one in part.surfaces. Without relief no normal picture is requested, and PaintRelief
// will give a flat one.
Promise<BikeSurface> BikeSurface::Load(Component& listener, BikePart part, size_t index, bool hasRelief) {
    // All are on their way at the same time.
    const auto base = part.LoadBaseDiffuseTexture(listener, index);
    const auto decal = part.LoadDecalTexture(listener, index);
    const auto roughness = part.LoadRoughnessTexture(listener, index);
    const auto normal =
        hasRelief ? part.LoadNormalTexture(listener, index) : BikePart::TexturePromise::Resolved(nullptr);
    BikeSurface surface;
    surface.base = co_await base;
    surface.decal = co_await decal;
    surface.roughness = co_await roughness;
    surface.normal = co_await normal;
    surface.baseColor = part.surfaces[index].baseColor;
    surface.decalColor = StandingOut(part.decalColor, surface.baseColor);
    surface.roughnessFactor = part.surfaces[index].roughnessFactor;
    surface.dirtiness = part.dirtiness;
    co_return surface;
}

Promise<BikeSurface> BikeSurface::LoadFrame(Component& listener, std::vector<BikePart> parts) {
    BikeSurface surface;
    // If several parts are suspensions the last one counts; with none the frame stays clean.
    for (const BikePart& part : parts)
        if (part.type == BikePartType::Suspension) surface.dirtiness = part.dirtiness;
    surface.base =
        co_await AddressableAssetManager::LoadAsset<Image>(listener, "BikeParts/baseframe_basediffuse0");
    surface.normal =
        co_await AddressableAssetManager::LoadAsset<Image>(listener, "BikeParts/baseframe_normal0");
    co_return surface;
}

Image BikeSurface::Paint(int width, int height) const {
    const auto byte = [](float value) {
        return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
    };
    // The last argument is the pixel that stands in for a missing picture: a white opaque base
    // takes the full colour, and a transparent decal changes nothing.
    const TexturePainter::Layer bases(base, width, height, false, {255, 255, 255, 255});
    const TexturePainter::Layer decals(decal, width, height, false, {0, 0, 0, 0});
    const TexturePainter::Layer roughnesses(roughness, width, height, true, {byte(roughnessFactor), 0, 0, 0});

    const LightTable& table = LightTable::Get();
    const auto lightOf = [&table](const Image::Pixel& pixel) {
        return Vector3(table.toLight[pixel[0]], table.toLight[pixel[1]], table.toLight[pixel[2]]) /
               static_cast<float>(LightTable::mostLight);
    };
    const Vector3 baseLight = baseColor.ToLinear().ToVector(), decalLight = decalColor.ToLinear().ToVector(),
                  mudLight = mudColor.ToLinear().ToVector();
    Image painted(width, height);
    size_t i = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, ++i) {
            const Image::Pixel &under = bases[i], &over = decals[i];
            // A decal opacity of 51 gives 0.2, so a fifth of the decal's colour mixes with four
            // fifths of the base colour.
            const Vector3 paint = LerpUnclamped(baseLight, decalLight * lightOf(over), over[3] / 255.0f);
            // The base's opacity says how much of the paint it takes. At 0 the picture keeps its
            // own colour, and the decal does not show there either.
            Vector3 light = lightOf(under) * LerpUnclamped(Vector3(1), paint, under[3] / 255.0f);
            float rough = roughnesses[i][0] / 255.0f;
            if (dirtiness > 0) {
                // Adding 0.5 takes the middle of the pixel, so the place stays between 0 and 1 as
                // the noise needs: column 3 of 4 gives 0.875.
                const float mud = MudAt((Vector2(x, y) + 0.5f) / Vector2(width, height), dirtiness);
                light = LerpUnclamped(light, mudLight, mud);
                rough = LerpUnclamped(rough, mudRoughness, mud);
            }
            painted.data()[i] = {table.CodeOf(light.r), table.CodeOf(light.g), table.CodeOf(light.b),
                                 byte(rough)};
        }
    return painted;
}

Image BikeSurface::PaintRelief(int width, int height) const {
    // Without a picture every pixel holds the usual code of a normal pointing straight out, which
    // means no relief.
    return normal ? normal->Scaled(width, height, true) : Image(width, height, {128, 128, 255, 255});
}
