#include "game/graphics/RiderEquipment.h"

#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "engine/draw/Model.h"
#include "engine/math/Scalar.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearDecal.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/StringExt.h"
#include "game/graphics/SkinVariation.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

#include <algorithm>
#include <array>
#include <numbers>

using namespace Engine;

ENGINE_TYPE(RiderEquipment)

namespace {

constexpr int displaySize = 1024, raceSize = 512;  // of the texture, in pixels

/// Where a garment lies in the rider's texture.
Rect PlaceOf(RiderGearType type) {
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

/// A texture of a garment; that of the plain garment when there is none, else none at all.
Promise<std::shared_ptr<Texture>> LoadTexture(Component& listener, std::string name, std::string plainName) {
    const std::array paths{name, plainName};
    for (const std::string& path : paths) {
        try {
            co_return co_await AddressableAssetManager::LoadAsset<Texture>(listener, "RiderGear/" + path);
        } catch (const Rejection& failure) {
            Log::Warning(failure.what());
        }
    }
    co_return nullptr;
}

const std::string noPattern = std::string("Patterns/") + SkinVariation::Part::noPattern;

void PlacePattern(Material& paint, const SkinVariation::Part& design) {
    constexpr float farthest = 2, mostTimes = 2;
    constexpr auto pi = std::numbers::pi_v<float>;
    const Vector2 shift = (1.0f - design.patternOffset * 2.0f) * farthest;
    const Vector2 times = design.patternScale * mostTimes;
    paint.SetColour("_PatternColor", ItemColorManager::GetColor(design.patternColor, Colour::white));
    paint.SetVector("_PatternPlace", {shift, times});
    paint.SetNumber("_PatternRotation", Lerp(-pi, pi, design.patternRotation));
    paint.SetVector("_PatternWrap", {static_cast<float>(design.patternWrapModeU),
                                     static_cast<float>(design.patternWrapModeV), 0, 0});
}

std::string NameOf(RiderGearType type) {
    return StringExt::ToLower(Engine::NameOf(type));  // of its part in the model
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
        figure->bones = piece.Find<SkinnedMeshRenderer>()->bones;  // the same for all
        piece.RemoveNow();
    }
}

Promise<> RiderEquipment::SetEquipment(Rider rider, Detail detail, Colour rimColor) {
    std::vector<Garment> garments;
    for (const RiderGearType type : RiderGearManager::garments()) {
        const RiderGearDecal* decal = rider.GetRiderGearDecal(type);
        Garment garment{decal ? *decal : Rider::GetDefaultDecal(type)};
        if (const ItemColor* color = rider.GetRiderGearColor0(type)) garment.color0 = color->color;
        if (const ItemColor* color = rider.GetRiderGearColor1(type)) garment.color1 = color->color;
        garments.push_back(std::move(garment));
    }
    const bool isRace = detail == Detail::Race;
    return Dress(std::move(garments),
                 (rider.isMale ? "Rider" : "RiderWoman") + std::string(isRace ? "Half" : ""),
                 isRace ? raceSize : displaySize, rimColor);
}

Promise<> RiderEquipment::SetEquipment(RiderGearDecal decal) {
    return Dress({Garment{std::move(decal)}}, "Rider", displaySize, Colour::black);
}

Promise<> RiderEquipment::SetEquipment(const SkinVariation& skin, bool isMale) {
    const RiderGearSet* base = RiderGearManager::GetRiderGearSet(skin.skinBase);
    std::vector<Garment> garments;
    for (const RiderGearType type : RiderGearManager::garments()) {
        const RiderGearDecal* decal = base ? RiderGearManager::GetRiderGearSetDecal(*base, type) : nullptr;
        const SkinVariation::Part& part = skin.parts.at(garments.size());
        garments.push_back({decal ? *decal : Rider::GetDefaultDecal(type),
                            ItemColorManager::GetColor(part.primaryColor, Colour::white),
                            ItemColorManager::GetColor(part.secondaryColor, Colour::white), part});
    }
    return Dress(std::move(garments), isMale ? "Rider" : "RiderWoman", displaySize, Colour::black);
}

Promise<> RiderEquipment::Dress(std::vector<Garment> garments, std::string model, int size, Colour rimColor) {
    const int request = ++lastRequest;
    std::vector<TexturePainter::Patch> patches;
    std::vector<std::pair<const char*, Promise<std::shared_ptr<Texture>>>> textures;
    for (const Garment& garment : garments) {
        const RiderGearType type = garment.decal.type;
        const RiderGearDecal plain = Rider::GetDefaultDecal(type);
        const std::string roughness = "Default_" + Engine::NameOf(type) + "_Roughness";
        textures.emplace_back("_Base", LoadTexture(*this, garment.decal.textureBase, plain.textureBase));
        textures.emplace_back("_BaseMask", LoadTexture(*this, garment.decal.textureMask, plain.textureMask));
        textures.emplace_back("_Roughness", LoadTexture(*this, roughness, roughness));
        const auto paint = std::make_shared<Material>("GearPaint");
        paint->SetColour("_PrimaryColor", garment.color0);
        paint->SetColour("_SecondaryColor", garment.color1);
        if (garment.design) {
            textures.emplace_back("_Pattern",
                                  LoadTexture(*this, "Patterns/" + garment.design->pattern, noPattern));
            PlacePattern(*paint, *garment.design);
        }
        patches.push_back({PlaceOf(type), paint});
    }
    const size_t perGarment = textures.size() / garments.size();
    const auto loadingShapes = AddressableAssetManager::LoadAsset<ModelShapes>(*this, model);
    const auto makingCanvas = TexturePainter::MakeCanvas(*this, size);
    for (size_t i = 0; i < textures.size(); ++i)
        TexturePainter::SetTexture(*patches[i / perGarment].material, textures[i].first,
                                   co_await textures[i].second);
    const std::shared_ptr<ModelShapes> shapes = co_await loadingShapes;
    const std::shared_ptr<Texture> canvas = co_await makingCanvas;
    if (request != lastRequest) co_return;
    const Promise<> painting = TexturePainter::Paint(*this, std::move(patches), canvas);
    co_await painting;
    if (request != lastRequest) co_return;
    ShowMesh(*shapes, garments);
    const auto material = std::make_shared<Material>("Rider");
    material->SetTexture("_Diffuse", canvas);
    material->SetColour("_RimColor", rimColor);
    figure->materials = {material};
}

void RiderEquipment::ShowMesh(const Model& model, const std::vector<Garment>& garments) {
    MeshData mesh;
    for (const Model::Part& part : model.parts) {
        const auto isWorn = [&](const Garment& garment) { return NameOf(garment.decal.type) == part.name; };
        if (std::ranges::none_of(garments, isWorn)) continue;
        const MeshData& piece = part.mesh->data();
        mesh.Append(piece, glm::mat4(1));
        mesh.bones.insert(mesh.bones.end(), piece.bones.begin(), piece.bones.end());
        mesh.weights.insert(mesh.weights.end(), piece.weights.begin(), piece.weights.end());
        mesh.bindPoses = piece.bindPoses;
    }
    figure->mesh = std::make_shared<Mesh>(std::move(mesh));
}
