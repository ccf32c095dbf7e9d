/*
 * Builds one skinned mesh and one material for a bike or a single part. The public Compose
 * overloads choose frame, detail and rim colour and end in the last one, which starts the loading
 * of meshes and surfaces, joins the meshes in the background and paints the surfaces into one
 * shared texture. PlaceOf ties the two together: a mesh's texture coordinates and its surface's
 * paint must go to the same rectangle. A counter of requests makes an older call give up when a
 * newer one has begun.
 */
#include "game/graphics/BikeGraphicsComposer.h"

#include "engine/core/Background.h"
#include "engine/data/Enum.h"
#include "engine/data/PerEnumerator.h"
#include "engine/data/Type.h"
#include "engine/draw/Model.h"
#include "game/graphics/BikeSurface.h"
#include "game/graphics/TexturePainter.h"
#include "game/services/AddressableAssetManager.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <optional>

#include <glm/gtc/matrix_transform.hpp>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(BikeGraphicsComposer)

namespace {

// The rig's objects that carry meshes.
enum Bone : size_t { Body, Fork, ForkLower, Swingarm, WheelRear, WheelFront };
// OnCreate fills the figure's bones and bonePlaces in this order, and the vertices refer to them
// by the enum's number, so names and enum must agree.
constexpr PerEnumerator<Bone, const char*> boneNames{
    {Body, "body"},
    {Fork, "fork"},
    {ForkLower, "fork_lower"},
    {Swingarm, "swingarm"},
    {WheelRear, "wheel_rear"},
    {WheelFront, "wheel_front"},
};

/// What carries a mesh, and the object at which the mesh has its origin: mostly the bike itself.
struct Carrier {
    Bone bone = Body;
    Bone origin = Body;
};

Carrier CarrierOf(BikePartType type, size_t mesh) {
    switch (type) {
        case BikePartType::HandleBar:
            // The origin stays at the body: the mesh is laid out from the bike's origin, but turns
            // with the fork.
            return {Fork};
        case BikePartType::Suspension:
            // The first mesh has its origin at the lower fork, yet hangs on the upper one, so it
            // steers but does not move with the spring.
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

constexpr Rect framePlace{0.75f, 0.75f, 0.125f, 0.25f};

/// Where a part's surface lies in the texture of the bike.
Rect PlaceOf(BikePartType type, size_t index) {
    // Shares of the whole texture, as x, y, width and height. Together with framePlace they cover
    // it without overlapping; a changed rectangle that reached into another would paint over that
    // part.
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

/// A mesh, where it stands, what carries it, and where its surface lies in the texture of the bike.
struct Piece {
    std::shared_ptr<Model> model;
    glm::mat4 origin{1};
    Bone bone = Body;
    Rect place;
    std::optional<BikePartType> type;  ///< none for the frame
};

/// The middle of the rearmost edge of an exhaust.
Vector3 EndOf(const std::vector<Piece>& pieces) {
    // Points this close to the rearmost one found so far are averaged. With x at 0, -0.02 and
    // -0.10, the first two are summed up, then the third lies more than 0.03 behind -0.02, throws
    // that sum away and starts a new one.
    constexpr float edge = 0.03f;  // metres
    Vector3 sum{0};
    float count = 0, rear = std::numeric_limits<float>::max();
    for (const Piece& piece : pieces) {
        if (piece.type != BikePartType::Exhaust) continue;
        for (const Vector3& point : piece.model->parts.front().mesh->data().positions) {
            if (point.x > rear + edge) continue;
            // The assignment inside sets the count back together with the sum. The first point
            // always gets here, since rear starts at the largest float.
            if (point.x < rear - edge) sum = Vector3(count = 0);
            rear = std::min(rear, point.x);
            sum += point;
            ++count;
        }
    }
    // Without an exhaust the count is 0; dividing by 1 instead gives the zero vector.
    return sum / std::max(count, 1.0f);
}

std::shared_ptr<Mesh> Join(const std::vector<Piece>& pieces, const std::vector<glm::mat4>& bonePlaces) {
    MeshData mesh;
    for (const Piece& piece : pieces) {
        // Marks where this piece begins, so that the texture coordinates of earlier pieces, which
        // are already in their places, are not moved again.
        const size_t before = mesh.positions.size();
        mesh.Append(piece.model->parts.front().mesh->data(), piece.origin);
        // A coordinate of 0.5 in a rectangle that starts at 0.5 and is 0.25 wide becomes 0.625.
        for (size_t i = before; i < mesh.uvs.size(); ++i)
            mesh.uvs[i] = Vector2(piece.place.x, piece.place.y) + mesh.uvs[i] * piece.place.size();
        // Growing the vectors fills only the new entries, so the piece's vertices follow its one
        // bone with full weight and the earlier ones keep theirs.
        mesh.bones.resize(mesh.positions.size(), {static_cast<uint8_t>(piece.bone), 0, 0, 0});
        mesh.weights.resize(mesh.positions.size(), {1, 0, 0, 0});
    }
    // The inverse takes a vertex from the bike's space into the bone's. While a bone stands at its
    // rest place the two cancel out, and the mesh stays where Join put it.
    for (const glm::mat4& place : bonePlaces) mesh.bindPoses.push_back(glm::inverse(place));
    return std::make_shared<Mesh>(std::move(mesh));
}

}  // namespace

void BikeGraphicsComposer::OnCreate() {
    figure = SceneObject::Create("figure", &object()).Add<SkinnedMeshRenderer>();
    for (const char* name : boneNames) {
        SceneObject& bone = *object().FindChild(name);
        figure->bones.emplace_back(bone);
        // These must be the places at rest, read before anything moves the bones. Only the local
        // position is used, so a bone must not be turned at rest.
        bonePlaces.push_back(glm::translate(glm::mat4(1), bone.transform.localPosition()));
    }
}

Promise<> BikeGraphicsComposer::Compose(Equipment equipment, Detail detail, Colour rimColor) {
    // An equipment without a handlebar counts as having no usable bike, and the whole bike is
    // replaced by the basic one, not just the missing part.
    if (!equipment.bike.bikePartsIds.contains(BikePartType::HandleBar))
        equipment.bike = Equipment::Bike::CreateBasic();
    return Compose(PartsOf(equipment), true, detail, rimColor);
}

std::vector<BikePart> BikeGraphicsComposer::PartsOf(const Equipment& equipment) {
    std::vector<BikePart> parts;
    // Types for which the bike has no part are passed over.
    for (const BikePartType type : ValuesOf<BikePartType>())
        if (const BikePart* part = equipment.bike.GetPart(type)) parts.push_back(part->LookIn(equipment));
    return parts;
}

Promise<> BikeGraphicsComposer::Compose(std::vector<BikePart> parts) {
    return Compose(std::move(parts), true, Detail::Display, Colour::black);
}

// A part alone comes without the frame and without relief.
Promise<> BikeGraphicsComposer::Compose(BikePart part) {
    return Compose({std::move(part)}, false, Detail::Icon, Colour::black);
}

Promise<> BikeGraphicsComposer::Compose(std::vector<BikePart> parts, bool hasFrame, Detail detail,
                                        Colour rimColor) {
    // The number is this call's own, while lastRequest moves on with later calls. Comparing them
    // after a wait shows whether this result is still wanted.
    const int request = ++lastRequest;
    const int lod = detail == Detail::Race ? 1 : 0;
    const bool hasRelief = detail == Detail::Display;
    const int size = hasRelief ? TexturePainter::displaySize : TexturePainter::raceSize;
    // All are on their way at the same time.
    std::vector<std::pair<Piece, Promise<std::shared_ptr<Model>>>> models;
    std::vector<std::pair<Rect, Promise<BikeSurface>>> surfaces;
    if (hasFrame) {
        const auto frame = AddressableAssetManager::LoadAsset<ModelShapes>(
            *this, "BikeParts/baseframe_mesh0_lod" + std::to_string(lod));
        // Then only turns the promise of a ModelShapes into one of a Model, so that the frame fits
        // into the same list as the parts.
        models.emplace_back(Piece{.place = framePlace},
                            frame.Then([](const std::shared_ptr<Model>& model) { return model; }));
        surfaces.emplace_back(framePlace, BikeSurface::LoadFrame(*this, parts));
    }
    for (const BikePart& part : parts) {
        // Meshes and surfaces are counted apart, because SurfaceOfMesh decides which surface a
        // mesh uses. Each mesh gets the rectangle of that surface, where the second loop has it
        // painted.
        for (size_t i = 0; i < part.numMeshes(); ++i) {
            const Carrier carrier = CarrierOf(part.type, i);
            const Rect place = PlaceOf(part.type, part.SurfaceOfMesh(i));
            models.emplace_back(Piece{nullptr, bonePlaces[carrier.origin], carrier.bone, place, part.type},
                                part.LoadMesh(*this, i, lod));
        }
        for (size_t i = 0; i < part.numSurfaces(); ++i)
            surfaces.emplace_back(PlaceOf(part.type, i), BikeSurface::Load(*this, part, i, hasRelief));
    }
    std::vector<Piece> pieces;
    // The loads have already started, so waiting for them one by one takes about as long as the
    // slowest. A model that comes back null is left out, and the bike is built without it.
    for (auto& [piece, loading] : models) {
        piece.model = co_await loading;
        if (piece.model) pieces.push_back(piece);
    }
    std::vector<TexturePainter::Patch> paints, reliefs;
    for (const auto& [place, loading] : surfaces) {
        const BikeSurface surface = co_await loading;
        // Binding copies the surface into the patch, which is painted after this loop's variable
        // has gone.
        paints.push_back({place, std::bind_front(&BikeSurface::Paint, surface)});
        reliefs.push_back({place, std::bind_front(&BikeSurface::PaintRelief, surface)});
    }
    // Ends an outdated request before the costly joining and painting begin.
    if (request != lastRequest) co_return;

    // Has to come before the next line, which moves the pieces away.
    const Vector3 end = EndOf(pieces);
    const auto joining = InBackground(*this, std::bind_front(Join, std::move(pieces), bonePlaces));
    const auto painting = TexturePainter::Paint(*this, size, std::move(paints));
    // A promise that is already fulfilled with null lets the wait below be the same with and
    // without relief.
    const auto shaping = hasRelief ? TexturePainter::Paint(*this, size, std::move(reliefs), true)
                                   : Promise<std::shared_ptr<Texture>>::Resolved(nullptr);
    const std::shared_ptr<Mesh> mesh = co_await joining;
    const std::shared_ptr<Texture> paint = co_await painting, relief = co_await shaping;
    // Checked again, since another request may have come during the waits above; an older bike
    // that finishes late must not replace a newer one.
    if (request != lastRequest) co_return;

    const auto material = std::make_shared<Material>("Bike");
    material->SetColour("_RimColor", rimColor);
    material->SetTexture("_Diffuse", paint);
    material->SetTexture("_Normal", relief);
    // There is no wait from here on, so mesh, material and the end of the exhaust change together.
    // Until then the figure keeps showing what it had.
    exhaustEnd = end;
    figure->mesh = mesh;
    figure->materials = {material};
}
