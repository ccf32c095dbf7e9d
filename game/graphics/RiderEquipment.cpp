/*
 * Dresses a figure by joining the parts of its garments into one skinned mesh and painting their
 * surfaces into one texture. Each SetEquipment turns its input into a list of garments, a model
 * name and a texture size for Dress. Dress waits for loading, joining and painting, so calls can
 * overlap; lastRequest lets only the newest one change the figure. OnCreate must have run before,
 * as it makes the figure and takes over the bones.
 */
#include "game/graphics/RiderEquipment.h"

#include "engine/core/Background.h"
#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "engine/draw/Model.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearDecal.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/StringExt.h"
#include "game/graphics/GearSurface.h"
#include "game/graphics/SkinVariation.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

#include <algorithm>
#include <functional>

using namespace Engine;

ENGINE_TYPE(RiderEquipment)

namespace {

/// Where a garment lies in the rider's texture.
Rect PlaceOf(RiderGearType type) {
    // Position and size as shares of the texture; no two places overlap. On 1024 pixels the gloves
    // take 192 by 192 from (832, 320).
    switch (type) {
        case RiderGearType::Helmet:
            return {0, 0, 0.5f, 0.5f};
        case RiderGearType::Goggles:
            return {0.8125f, 0.125f, 0.1875f, 0.1875f};
        case RiderGearType::Gloves:
            return {0.8125f, 0.3125f, 0.1875f, 0.1875f};
        case RiderGearType::Jersey:
            return {0, 0.5f, 0.5f, 0.5f};
        case RiderGearType::Pants:
            return {0.5f, 0.5f, 0.5f, 0.5f};
        case RiderGearType::Boots:
            return {0.5f, 0.1875f, 0.3125f, 0.3125f};
        case RiderGearType::Set:
            break;
    }
    return {};
}

std::string NameOf(RiderGearType type) {
    return StringExt::ToLower(Engine::NameOf(type));  // of its part in the model
}

std::shared_ptr<Mesh> Join(const std::shared_ptr<ModelShapes>& model,
                           const std::vector<RiderGearType>& garments) {
    MeshData mesh;
    for (const Model::Part& part : model->parts) {
        if (std::ranges::find(garments, part.name, NameOf) == garments.end()) continue;
        const MeshData& piece = part.mesh->data();
        mesh.Append(piece, glm::mat4(1));
        // Appended in the same order as the pieces themselves, so that each entry stays with its
        // point.
        mesh.bones.insert(mesh.bones.end(), piece.bones.begin(), piece.bones.end());
        mesh.weights.insert(mesh.weights.end(), piece.weights.begin(), piece.weights.end());
        // Replaced and not appended, since the pieces hang on the same bones.
        mesh.bindPoses = piece.bindPoses;
    }
    return std::make_shared<Mesh>(std::move(mesh));
}

}  // namespace

struct RiderEquipment::Garment {
    RiderGearDecal decal;
    Colour color0 = Colour::white;
    Colour color1 = Colour::white;
    std::optional<SkinVariation::Part> design = std::nullopt;  ///< whose pattern lies over it
};

void RiderEquipment::OnCreate() {
    figure = SceneObject::Create("figure", &object()).Add<SkinnedMeshRenderer>();
    for (const RiderGearType type : RiderGearManager::garments()) {
        SceneObject& piece = *object().FindDescendant(NameOf(type));
        // Taken before the piece goes. Each garment type must have its piece here, with a skinned
        // mesh on it.
        figure->bones = piece.Find<SkinnedMeshRenderer>()->bones;  // the same for all
        piece.RemoveNow();
    }
}

Promise<> RiderEquipment::SetEquipment(Rider rider, Detail detail, Colour rimColor) {
    std::vector<Garment> garments;
    for (const RiderGearType type : RiderGearManager::garments()) {
        const RiderGearDecal* decal = rider.GetRiderGearDecal(type);
        // What he does not wear gets the default decal, and a missing colour stays white, so no
        // garment type is left out.
        Garment garment{decal ? *decal : Rider::GetDefaultDecal(type)};
        if (const ItemColor* color = rider.GetRiderGearColor0(type)) garment.color0 = color->color;
        if (const ItemColor* color = rider.GetRiderGearColor1(type)) garment.color1 = color->color;
        garments.push_back(std::move(garment));
    }
    const bool isRace = detail == Detail::Race;
    return Dress(std::move(garments),
                 (rider.isMale ? "Rider" : "RiderWoman") + std::string(isRace ? "Half" : ""),
                 isRace ? TexturePainter::raceSize : TexturePainter::displaySize, rimColor);
}

Promise<> RiderEquipment::SetEquipment(RiderGearDecal decal) {
    // The decal is read here, before it is moved into the only garment that this figure will show.
    const auto own = RiderGearManager::GetOwnColors(decal.type, &decal);
    const Colour color0 = ItemColorManager::GetColor(own.color0, Colour::white);
    const Colour color1 = ItemColorManager::GetColor(own.color1, Colour::white);
    return Dress({Garment{std::move(decal), color0, color1}}, "Rider", TexturePainter::displaySize,
                 Colour::black);
}

Promise<> RiderEquipment::SetEquipment(const SkinVariation& skin, bool isMale) {
    const RiderGearSet* base = RiderGearManager::GetRiderGearSet(skin.skinBase);
    std::vector<Garment> garments;
    for (const RiderGearType type : RiderGearManager::garments()) {
        const RiderGearDecal* decal = base ? RiderGearManager::GetRiderGearSetDecal(*base, type) : nullptr;
        // The number of garments so far serves as the index, so the parts must lie in the order of
        // garments(); at() throws if there are too few.
        const SkinVariation::Part& part = skin.parts.at(garments.size());
        garments.push_back({decal ? *decal : Rider::GetDefaultDecal(type),
                            ItemColorManager::GetColor(part.primaryColor, Colour::white),
                            ItemColorManager::GetColor(part.secondaryColor, Colour::white), part});
    }
    return Dress(std::move(garments), isMale ? "Rider" : "RiderWoman", TexturePainter::displaySize,
                 Colour::black);
}

Promise<> RiderEquipment::Dress(std::vector<Garment> garments, std::string model, int size, Colour rimColor) {
    const int request = ++lastRequest;
    std::vector<Promise<GearSurface>> surfaces;  // all on their way at the same time
    for (const Garment& garment : garments)
        surfaces.push_back(GearSurface::Load(*this, garment.decal, garment.design));
    const auto loading = AddressableAssetManager::LoadAsset<ModelShapes>(*this, model);
    std::vector<RiderGearType> types;
    std::vector<TexturePainter::Patch> patches;
    for (size_t i = 0; i < garments.size(); ++i) {
        // Waiting for one after the other takes no longer than the slowest, as all have been
        // started.
        GearSurface surface = co_await surfaces[i];
        surface.primaryColor = garments[i].color0;
        surface.secondaryColor = garments[i].color1;
        types.push_back(garments[i].decal.type);
        // The patch owns its surface, because it is painted after this loop has ended.
        patches.push_back({PlaceOf(types.back()), std::bind_front(&GearSurface::Paint, std::move(surface))});
    }
    const std::shared_ptr<ModelShapes> shapes = co_await loading;
    // If a second call came during the waits, lastRequest is 2 while request is still 1. The older
    // call ends here; its promise resolves, but the figure is left to the newer one.
    if (request != lastRequest) co_return;

    const auto joining = InBackground(*this, std::bind_front(Join, shapes, std::move(types)));
    const auto painting = TexturePainter::Paint(*this, size, std::move(patches));
    const std::shared_ptr<Mesh> mesh = co_await joining;
    const std::shared_ptr<Texture> paint = co_await painting;
    // Asked again, since a newer call may have come during joining and painting.
    if (request != lastRequest) co_return;

    const auto material = std::make_shared<Material>("Rider");
    material->SetTexture("_Diffuse", paint);
    material->SetColour("_RimColor", rimColor);
    // Mesh and material change with no wait between them, so the former outfit stays whole until
    // the new one is ready.
    figure->mesh = mesh;
    figure->materials = {material};
}
