#include "game/graphics/BikeSurface.h"

#include "engine/draw/Texture.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

using namespace Engine;

namespace {

constexpr Colour mudColor{0.25f, 0.1f, 0, 1};

std::shared_ptr<Texture> AsNumbers(std::shared_ptr<Texture> texture) {
    if (texture) texture->SetData(true);
    return texture;
}

}  // namespace

Promise<BikeSurface> BikeSurface::Load(Component& listener, BikePart part, int index, bool hasRelief) {
    // All are on their way at the same time.
    const auto base = part.LoadBaseDiffuseTexture(listener, index);
    const auto decal = part.LoadDecalDiffuseTexture(listener, index);
    const auto roughness = part.LoadRoughnessTexture(listener, index);
    const auto normal =
        hasRelief ? part.LoadNormalTexture(listener, index) : BikePart::TexturePromise::Resolved(nullptr);
    BikeSurface surface;
    surface.base = co_await base;
    surface.decal = co_await decal;
    surface.roughness = co_await roughness;
    surface.normal = AsNumbers(co_await normal);
    surface.baseColor = part.GetBaseDiffuseColor(index);
    surface.decalColor = part.decalDiffuseColor;
    surface.roughnessFactor = index == 0 ? part.roughnessFactor0 : part.roughnessFactor1;
    surface.dirtyness = part.dirtyness;
    co_return surface;
}

Promise<BikeSurface> BikeSurface::LoadFrame(Component& listener, std::vector<BikePart> parts) {
    BikeSurface surface;
    for (const BikePart& part : parts)
        if (part.type == BikePartType::Suspension) surface.dirtyness = part.dirtyness;
    surface.base =
        co_await AddressableAssetManager::LoadAsset<Texture>(listener, "BikeParts/baseframe_basediffuse0");
    surface.normal = AsNumbers(
        co_await AddressableAssetManager::LoadAsset<Texture>(listener, "BikeParts/baseframe_normal0"));
    co_return surface;
}

std::shared_ptr<Material> BikeSurface::MakePaint() const {
    const auto paint = std::make_shared<Material>("BikePaint");
    TexturePainter::SetTexture(*paint, "_BaseDiffuse", base);
    paint->SetColour("_BaseColor", baseColor);
    TexturePainter::SetTexture(*paint, "_DecalDiffuse", decal);
    paint->SetNumber("_DecalOpaqueness", decal ? 1 : 0);
    paint->SetColour("_DecalColor", decalColor);
    paint->SetColour("_MudColor", {mudColor.r, mudColor.g, mudColor.b, dirtyness});
    TexturePainter::SetTexture(*paint, "_Roughness", roughness);
    paint->SetNumber("_UseRoughnessTexture", roughness ? 1 : 0);
    paint->SetNumber("_RoughnessFactor", roughnessFactor);
    return paint;
}

std::shared_ptr<Material> BikeSurface::MakeNormalPaint() const {
    const auto paint = std::make_shared<Material>("NormalPaint");
    TexturePainter::SetTexture(*paint, "_Normal", normal);
    return paint;
}
