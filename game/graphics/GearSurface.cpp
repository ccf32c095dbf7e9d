#include "game/graphics/GearSurface.h"

#include "engine/data/Enum.h"
#include "engine/math/Scalar.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/records/Equipment.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include <glm/common.hpp>

using namespace Engine;

namespace {

/// A picture of a garment; that of the plain garment when there is none, else none at all.
Promise<std::shared_ptr<Image>> LoadPicture(Component& listener, std::string name, std::string plainName) {
    const std::array paths{name, plainName};
    for (const std::string& path : paths) {
        try {
            co_return co_await AddressableAssetManager::LoadAsset<Image>(listener, "RiderGear/" + path);
        } catch (const Rejection& failure) {
            Log::Warning(failure.what());
        }
    }
    co_return nullptr;
}

float Wrap(float x, SkinVariation::WrapMode mode) {
    switch (mode) {
        case SkinVariation::WrapMode::Repeat:
            return Repeat(x, 1);
        case SkinVariation::WrapMode::Clamp:
            return std::clamp(x, 0.0f, 1.0f);
        case SkinVariation::WrapMode::Mirror:
            return PingPong(x, 1);
        case SkinVariation::WrapMode::MirrorOnce:
            return std::min(std::abs(x), 1.0f);
    }
    return x;
}

/// The designer's pattern over a whole garment, in its place.
class Pattern {
public:
    // The design's values are shares whose middle is neutral: offset, rotation and scale of 0.5
    // give a shift of 0.5, no turn and a factor of 1, so the pattern covers the garment exactly
    // once. An offset of 0 shifts by 2.5, a rotation of 0.75 is a quarter turn, and a scale of 1
    // fits the pattern in twice.
    Pattern(const Image& picture, const SkinVariation::Part& design)
        : image(picture),
          size(picture.width(), picture.height()),
          wrapModeU(design.patternWrapModeU),
          wrapModeV(design.patternWrapModeV),
          shift((1.0f - design.patternOffset * 2.0f) * farthest + 0.5f) {
        constexpr auto pi = std::numbers::pi_v<float>;
        const float angle = Lerp(-pi, pi, design.patternRotation);
        const Vector2 times = design.patternScale * mostTimes;
        right = Vector2(std::cos(angle), std::sin(angle)) * times;
        up = Vector2(-std::sin(angle), std::cos(angle)) * times;
    }

    float OpacityAt(const Vector2& place) const {
        // Turning happens about the garment's middle, and the scale then applies along the
        // pattern's own axes.
        const Vector2 turned = right * (place.x - 0.5f) + up * (place.y - 0.5f) + shift;
        // Taking off 0.5 puts pixel centres on whole numbers: in a picture 4 wide, 0.5 becomes
        // 1.5, halfway between pixels 1 and 2.
        const Vector2 spot = Vector2(Wrap(turned.x, wrapModeU), Wrap(turned.y, wrapModeV)) * size - 0.5f;
        const float x = std::floor(spot.x), y = std::floor(spot.y);
        const auto along = [&](float row) {
            return LerpUnclamped(OpacityOf(x, row), OpacityOf(x + 1, row), spot.x - x);
        };
        return LerpUnclamped(along(y), along(y + 1), spot.y - y);
    }

private:
    static constexpr float farthest = 2, mostTimes = 2;

    float OpacityOf(float x, float y) const {
        // Neighbours beyond the border use the border pixel: a wrapped coordinate of 0 gives
        // column -1, which becomes 0.
        const Vector2 pixel = glm::clamp(Vector2(x, y), Vector2(0), size - 1.0f);
        return static_cast<float>(image.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y))[3]) / 255;
    }

    // Only referred to, so the picture must outlive the pattern; in Paint the surface's own
    // pointer holds it.
    const Image& image;
    const Vector2 size;
    SkinVariation::WrapMode wrapModeU, wrapModeV;
    Vector2 right, up, shift;
};

}  // namespace

Promise<GearSurface> GearSurface::Load(Component& listener, RiderGearDecal decal,
                                       std::optional<SkinVariation::Part> design) {
    const RiderGearDecal plain = ZarvoNet::Qrux::UserData::Equipment::Rider::GetDefaultDecal(decal.type);
    const std::string roughness = "Default_" + NameOf(decal.type) + "_Roughness";
    // All are on their way at the same time.
    const auto base = LoadPicture(listener, decal.textureBase, plain.textureBase);
    const auto mask = LoadPicture(listener, decal.textureMask, plain.textureMask);
    const auto cloth = LoadPicture(listener, roughness, roughness);
    GearSurface surface;
    // The other three loads are already running while the pattern is awaited. Without a design the
    // pattern stays null and Paint lays nothing over the garment.
    if (design) {
        const std::string folder = "Patterns/";
        const auto pattern =
            LoadPicture(listener, folder + design->pattern, folder + SkinVariation::Part::noPattern);
        surface.pattern = co_await pattern;
        surface.patternColor = ItemColorManager::GetColor(design->patternColor, Colour::white);
        surface.design = *design;
    }
    surface.base = co_await base;
    surface.mask = co_await mask;
    surface.cloth = co_await cloth;
    co_return surface;
}

Image GearSurface::Paint(int width, int height) const {
    const TexturePainter::Layer bases(base, width, height, false, {255, 255, 255, 255});
    const TexturePainter::Layer masks(mask, width, height, true, {0, 0, 0, 0});
    // A missing cloth keeps the base's opacity and leaves the brightness practically unchanged, as
    // 128 / 127.5 is about 1.
    const TexturePainter::Layer cloths(cloth, width, height, true, {255, 128, 0, 0});
    std::optional<Pattern> cover;
    if (pattern) cover.emplace(*pattern, design);

    // All values are mixed as their files have them, not as light.
    const auto codesOf = [](const Colour& colour) { return Vector3(colour.ToVector()); };
    // Taking off 1 here lets the mask blend from no tint to full tint: a channel of 0.2 multiplies
    // by 1 at share 0, by 0.84 at share 51 and by 0.2 at share 255.
    const Vector3 primary = codesOf(primaryColor) - 1.0f, secondary = codesOf(secondaryColor) - 1.0f;
    Image painted(width, height);
    size_t i = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, ++i) {
            const Image::Pixel &under = bases[i], &share = masks[i], &fold = cloths[i];
            Vector3 code = Vector3(under[0], under[1], under[2]) *
                           (1.0f + primary * (share[0] / 255.0f) + secondary * (share[1] / 255.0f));
            if (cover) {
                const Vector2 place = (Vector2(x, y) + 0.5f) / Vector2(width, height);
                code = LerpUnclamped(code, codesOf(patternColor) * 255.0f, cover->OpacityAt(place));
            }
            // The cloth's second channel darkens or brightens, pattern included: 64 about halves
            // and 255 doubles. Clamping has to come before the cast, which is undefined for values
            // a byte cannot hold; the 0.5 then rounds to the nearest code.
            code = glm::clamp(code * (fold[1] / 127.5f), 0.0f, 255.0f) + 0.5f;
            // Opacity is the cloth's first channel times that of the base: 200 and 51 give 40.
            // Dividing last matters, since 51 / 255 alone would be 0 in whole numbers.
            painted.data()[i] = {static_cast<uint8_t>(code.r), static_cast<uint8_t>(code.g),
                                 static_cast<uint8_t>(code.b),
                                 static_cast<uint8_t>(fold[0] * under[3] / 255)};
        }
    return painted;
}
