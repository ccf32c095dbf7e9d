#include "game/graphics/BikeGraphicsComposer.h"

#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "engine/draw/Model.h"
#include "game/graphics/BikeSurface.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

#include <glm/gtc/matrix_transform.hpp>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(BikeGraphicsComposer)

namespace {

// The rig's objects that carry meshes.
enum Bone : size_t { Body, Fork, ForkLower, Swingarm, WheelRear, WheelFront };
constexpr std::array boneNames{"body", "fork", "fork_lower", "swingarm", "wheel_rear", "wheel_front"};

/// What carries a mesh, and the object at which the mesh has its origin: mostly the bike itself.
struct Carrier {
    Bone bone = Body;
    Bone origin = Body;
};

Carrier CarrierOf(BikePartType type, int mesh) {
    switch (type) {
        case BikePartType::HandleBar:
            return {Fork};
        case BikePartType::Suspension:
            return mesh == 0   ? Carrier{Fork, ForkLower}
                   : mesh == 1 ? Carrier{ForkLower, ForkLower}
                               : Carrier{Swingarm, Swingarm};
        case BikePartType::Tires:
        case BikePartType::Wheels:
            return mesh == 0 ? Carrier{WheelFront, WheelFront} : Carrier{WheelRear, WheelRear};
        default:
            return {};
    }
}

constexpr int displaySize = 1024, raceSize = 512;  // of the texture, in pixels

constexpr Rect framePlace{0.75f, 0.75f, 0.125f, 0.25f};

/// Where a part's surface lies in the texture of the bike.
Rect PlaceOf(BikePartType type, int index) {
    switch (type) {
        case BikePartType::Plastic:
            return index == 0 ? Rect{0, 0.5f, 0.5f, 0.5f} : Rect{0, 0, 0.5f, 0.25f};
        case BikePartType::HandleBar:
            return {index == 0 ? 0 : 0.25f, 0.25f, 0.25f, 0.25f};
        case BikePartType::Engine:
            return {0.5f, 0.5f, 0.25f, 0.25f};
        case BikePartType::Exhaust:
            return {0.75f, 0.5f, 0.25f, 0.25f};
        case BikePartType::Suspension:
            return {0.5f, 0.75f, 0.25f, 0.25f};
        case BikePartType::Ecu:
            return {0.875f, 0.75f, 0.125f, 0.25f};
        case BikePartType::Tires:
            return {index == 0 ? 0.5f : 0.75f, 0.25f, 0.25f, 0.25f};
        case BikePartType::Wheels:
            return {index == 0 ? 0.5f : 0.75f, 0, 0.25f, 0.25f};
    }
    return {};
}

}  // namespace

/// A look in the making.
struct BikeGraphicsComposer::Assembly {
    MeshData mesh;
    std::vector<std::pair<Rect, BikeSurface>> surfaces;
    std::shared_ptr<Texture> paint;
    std::shared_ptr<Texture> relief;  ///< none for a bike without any

    /// Adds a mesh whose surface lies in a place of the bike's texture.
    void Append(const Model& model, const glm::mat4& origin, Bone bone, const Rect& place) {
        const MeshData& added = model.parts.front().mesh->data();
        const size_t before = mesh.positions.size();
        mesh.Append(added, origin);
        for (size_t i = before; i < mesh.uvs.size(); ++i)
            mesh.uvs[i] = Vector2(place.x, place.y) + mesh.uvs[i] * place.size();
        mesh.bones.resize(mesh.positions.size(), {static_cast<uint8_t>(bone), 0, 0, 0});
        mesh.weights.resize(mesh.positions.size(), {1, 0, 0, 0});
    }
};

void BikeGraphicsComposer::OnCreate() {
    figure = SceneObject::Create("figure", &object()).Add<SkinnedMeshRenderer>();
    for (const char* name : boneNames) {
        SceneObject& bone = *object().FindChild(name);
        figure->bones.emplace_back(bone);
        bonePlaces.push_back(glm::translate(glm::mat4(1), bone.transform.localPosition()));
    }
}

Promise<> BikeGraphicsComposer::Compose(Equipment equipment, Detail detail, Colour rimColor) {
    if (!equipment.bike.bikePartsIds.contains(BikePartType::HandleBar))
        equipment.bike = Equipment::Bike::CreateBasic();
    return Compose(PartsOf(equipment), true, detail, rimColor);
}

std::vector<BikePart> BikeGraphicsComposer::PartsOf(const Equipment& equipment) {
    std::vector<BikePart> parts;
    for (const BikePartType type : ValuesOf<BikePartType>())
        if (const BikePart* part = equipment.bike.GetPart(type)) parts.push_back(part->LookIn(equipment));
    return parts;
}

Promise<> BikeGraphicsComposer::Compose(std::vector<BikePart> parts) {
    return Compose(std::move(parts), true, Detail::Display, Colour::black);
}

Promise<> BikeGraphicsComposer::Compose(BikePart part) {
    return Compose({std::move(part)}, false, Detail::Icon, Colour::black);
}

Promise<> BikeGraphicsComposer::Compose(std::vector<BikePart> parts, bool hasFrame, Detail detail,
                                        Colour rimColor) {
    const int request = ++lastRequest;
    const int lod = detail == Detail::Race ? 1 : 0;
    const bool hasRelief = detail == Detail::Display;
    const int size = hasRelief ? displaySize : raceSize;
    Assembly assembly;
    std::vector<std::pair<Rect, Promise<BikeSurface>>> surfaces;  // all on their way at the same time
    const auto makingPaint = TexturePainter::MakeCanvas(*this, size);
    const auto makingRelief = hasRelief ? TexturePainter::MakeCanvas(*this, size, true)
                                        : Promise<std::shared_ptr<Texture>>::Resolved(nullptr);
    if (hasFrame) {
        const auto model = co_await AddressableAssetManager::LoadAsset<ModelShapes>(
            *this, "BikeParts/baseframe_mesh0_lod" + std::to_string(lod));
        assembly.Append(*model, glm::mat4(1), Body, framePlace);
        surfaces.emplace_back(framePlace, BikeSurface::LoadFrame(*this, parts));
    }
    for (const BikePart& part : parts) {
        for (int i = 0; i < part.numMeshes(); ++i) {
            const auto model = co_await part.LoadMesh(*this, i, lod);
            if (!model) continue;
            const Carrier carrier = CarrierOf(part.type, i);
            assembly.Append(*model, bonePlaces[carrier.origin], carrier.bone,
                            PlaceOf(part.type, part.GetTextureIndexForMesh(i)));
        }
        for (int i = 0; i <= part.GetTextureIndexForMesh(part.numMeshes() - 1); ++i)
            surfaces.emplace_back(PlaceOf(part.type, i), BikeSurface::Load(*this, part, i, hasRelief));
        co_await NextFrame();  // a part in each, so that none is late
    }
    for (const auto& [place, surface] : surfaces) assembly.surfaces.emplace_back(place, co_await surface);
    assembly.paint = co_await makingPaint;
    assembly.relief = co_await makingRelief;
    if (request != lastRequest) co_return;
    const Promise<> painting = Paint(assembly);
    co_await painting;
    if (request == lastRequest) Show(std::move(assembly), rimColor);
}

Promise<> BikeGraphicsComposer::Paint(const Assembly& assembly) {
    std::vector<TexturePainter::Patch> paints, reliefs;
    for (const auto& [place, surface] : assembly.surfaces) {
        paints.push_back({place, surface.MakePaint()});
        if (assembly.relief) reliefs.push_back({place, surface.MakeNormalPaint()});
    }
    const std::vector all{TexturePainter::Paint(*this, std::move(paints), assembly.paint),
                          TexturePainter::Paint(*this, std::move(reliefs), assembly.relief)};
    return All(all);
}

void BikeGraphicsComposer::Show(Assembly&& assembly, const Colour& rimColor) {
    for (const glm::mat4& place : bonePlaces) assembly.mesh.bindPoses.push_back(glm::inverse(place));
    figure->mesh = std::make_shared<Mesh>(std::move(assembly.mesh));

    const auto material = std::make_shared<Material>("Bike");
    material->SetColour("_RimColor", rimColor);
    material->SetTexture("_Diffuse", assembly.paint);
    material->SetTexture("_Normal", assembly.relief);
    figure->materials = {material};
}
