#include "game/levels/SceneryBuilder.h"

#include "engine/data/FormatError.h"
#include "engine/data/Resources.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/SkinnedMeshRenderer.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/StartLine.h"

#include <algorithm>
#include <array>
#include <limits>

#include <glm/gtc/matrix_transform.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vector_relational.hpp>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

namespace {

constexpr float farthestShadow = 100;  // what reaches farther into the depth than this casts none
constexpr float runOut = 40;           // metres of ground that one sees behind the barrier
constexpr float cutDepth = 60;         // metres below the lowest ground that the cut earth reaches
constexpr float textureHeight = 7.5f;  // metres of the cut earth; art/world/level.py says the same
constexpr float dense = 1;             // metres; only grass and pebbles can stand nearer to each other

// In metres from the camera to the track
constexpr float usualDistance = 16, farthestDistance = 50;
// How far one sees to one side for each metre of distance: at most, on the widest screen and with the camera
// turned as far as it ever is; and usually.
constexpr float widestSight = 2.4f, usualSight = 0.715f;

// How far to either side of the track something can be seen that lies at a depth.
float ReachAt(float depth) {
    return (std::max(depth, 0.0f) + farthestDistance) * widestSight;
}

// A part of the land rather than something that stands on it.
bool IsHill(const Bounds& box) {
    constexpr float least = 40;  // metres
    return box.size().x > least;
}

// Squares of two colours that lie across the track and follow its ground.
MeshData LineAt(const Level& level, float x, int columns) {
    constexpr float square = 0.33f, front = -1.83f, lift = 0.03f;  // metres
    constexpr int rows = 12;
    constexpr Colour light{1, 0.9f, 0.72f, 1}, dark{0.045f, 0.03f, 0.042f, 1};
    MeshData line;
    x -= square * static_cast<float>(columns) / 2;
    for (int column = 0; column < columns; ++column) {
        const Vector2 start(x, level.GetCachedElevation(x));
        const Vector2 way = Normalize(Vector2(0.1f, level.GetCachedElevation(x + 0.1f) - start.y)) * square;
        for (int row = 0; row < rows; ++row) {
            const auto first = static_cast<uint32_t>(line.positions.size());
            for (const Vector2& corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
                const Vector2 place = start + way * corner.x;
                line.positions.emplace_back(place.x, place.y + lift,
                                            front + square * (static_cast<float>(row) + corner.y));
                line.normals.push_back(Normalize(Vector3(-way.y, way.x, 0)));
                line.colours.push_back((column + row) % 2 ? dark : light);
            }
            for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) line.parts[0].push_back(first + corner);
        }
        x += way.x;
    }
    return line;
}

SceneObject& Show(SceneObject& parent, std::string_view name, std::shared_ptr<Mesh> mesh,
                  std::vector<std::shared_ptr<Material>> materials) {
    SceneObject& thing = SceneObject::Create(name, &parent);
    auto& renderer = thing.Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.materials = std::move(materials);
    renderer.isStill = true;
    return thing;
}

}  // namespace

SceneryBuilder::SceneryBuilder(const LevelScenery& scenery, const Level& level, SceneObject& root)
    : scenery(scenery),
      shown{{}, scenery.tiles, scenery.layers, scenery.effects, {}},
      pieces(scenery.model->parts),
      level(level),
      root(root),
      landscape(level),
      random(static_cast<uint64_t>(level.levelData().seed)),
      end(level.endGate()->center.x + runOut),
      bottom(*std::ranges::min_element(level.heightData()) - cutDepth),
      hasDetails(UserDataManager::Get<Settings>().data.graphicsTrackDetails > 0) {
    const auto* effects = level.object().Find<LevelEffects>();
    if (const Light* sun = effects ? effects->currentSetting().sky->FindInChildren<Light>(true) : nullptr)
        sunlight = sun->object().transform.forward();
    for (const LevelScenery::Look& look : scenery.looks) {
        if (!effects || !look.IsFor(effects->currentVariation())) continue;
        shown.tiles.insert(shown.tiles.end(), look.tiles.begin(), look.tiles.end());
        shown.layers.insert(shown.layers.end(), look.layers.begin(), look.layers.end());
        shown.effects.insert(shown.effects.end(), look.effects.begin(), look.effects.end());
        for (const LevelScenery::Paint& paint : look.paints) Repaint(paint);
    }
    for (const std::string& name : shown.tiles) AddTiles(Piece(name));
    for (const LevelScenery::Layer& layer : shown.layers) AddLayer(layer);
    for (const LevelScenery::Effect& effect : shown.effects) AddEffects(effect);
    BuildSigns();
    BuildGates();
    BuildLines();
}

void SceneryBuilder::Repaint(const LevelScenery::Paint& paint) {
    std::vector<std::shared_ptr<Material>*> uses;
    for (Model::Part& piece : pieces)
        for (std::shared_ptr<Material>& material : piece.materials)
            if (material->name == paint.material) uses.push_back(&material);
    if (uses.empty()) throw FormatError("The scenery has no material " + paint.material);

    const auto painted = std::make_shared<Material>(**uses.front());
    painted->SetNumber("_Repaint", paint.share);
    painted->SetColour("_Dark", paint.dark);
    painted->SetColour("_Bright", paint.bright);
    for (const auto& [property, value] : {std::pair("_Rough", paint.rough),
                                          {"_Gloss", paint.gloss},
                                          {"_Glow", paint.glow},
                                          {"_Grain", paint.grain}})
        if (value) painted->SetNumber(property, *value);
    for (std::shared_ptr<Material>* use : uses) *use = painted;
}

const Model::Part& SceneryBuilder::Piece(std::string_view name) const {
    const auto piece = std::ranges::find(pieces, name, &Model::Part::name);
    if (piece == pieces.end() || !piece->mesh)
        throw FormatError("The scenery has no piece " + std::string(name));
    return *piece;
}

void SceneryBuilder::AddTiles(const Model::Part& piece) {
    landscape.AddRelief(piece.mesh->data());
    const Bounds& box = piece.mesh->bounds();
    const float length = box.size().x, reach = ReachAt(box.max.z);
    if (length < 1) throw FormatError("The piece " + piece.name + " is too short for a tile");
    for (float x = std::floor(-reach / length) * length; x < end + reach; x += length)
        patches.push_back({.left = x, .right = x + length, .depth = box.max.z, .tile = &piece});
}

void SceneryBuilder::AddLayer(const LevelScenery::Layer& layer) {
    std::vector<const Model::Part*> choices;
    float radius = 0;
    for (const std::string& name : layer.pieces) {
        choices.push_back(&Piece(name));
        const Bounds& box = choices.back()->mesh->bounds();
        radius = std::max({radius, -box.min.x * layer.size.y, box.max.x * layer.size.y});
    }
    const float reach = ReachAt(layer.depth.y);
    for (float x = -reach; x < end + reach; x += std::max(Draw(layer.distance), 0.1f)) {
        Thing thing{.layer = &layer, .x = x};
        thing.piece = choices.at(static_cast<size_t>(random.Int(0, static_cast<int>(choices.size()))));
        thing.depth = Draw(layer.depth);
        thing.size = Draw(layer.size);
        thing.height = Draw(layer.height);
        thing.turn = random.Float(-layer.turn, layer.turn);
        // All else stands where it would with them.
        if ((hasDetails || layer.distance.x >= dense) && TakeRoom(thing))
            PatchAt(x, layer.depth.y, radius).things.push_back(thing);
    }
}

// Trees may grow into each other and heaps flow together, but neither into a house. In front of a house and
// behind it there is free ground, so that nothing seems to stand on it.
bool SceneryBuilder::TakeRoom(const Thing& thing) {
    constexpr float low = 1;  // metres; what is lower can stand anywhere
    const Bounds& box = thing.piece->mesh->bounds();
    if (IsHill(box) || box.size().y * thing.size < low) return true;
    const bool isSolid = !thing.layer->bends;
    const float free = isSolid ? (box.size().x + box.size().z) / 4 : 0;
    const auto spot = [&](float x, float z) {
        return Vector2(thing.x, thing.depth) + Vector2(x, z) * thing.size;
    };
    const Room room{spot(box.min.x, box.min.z - free), spot(box.max.x, box.max.z + free), isSolid};
    const auto meets = [&](const Room& other) {
        return (isSolid || other.isSolid) && glm::all(glm::lessThan(room.from, other.to)) &&
               glm::all(glm::lessThan(other.from, room.to));
    };
    if (std::ranges::any_of(rooms, meets)) return false;
    rooms.push_back(room);
    return true;
}

void SceneryBuilder::AddEffects(const LevelScenery::Effect& effect) {
    const auto source = Resources::Load<Template>(effect.path);
    if (!source) throw FormatError("The scenery has no effect " + effect.path);
    const float reach = ReachAt(effect.depth.y);
    for (float x = -reach; x < end + reach; x += std::max(Draw(effect.distance), 1.0f))
        PatchAt(x, effect.depth.y, 0).effects.push_back({source, x, Draw(effect.depth)});
}

SceneryBuilder::Patch& SceneryBuilder::PatchAt(float x, float depth, float radius) {
    constexpr float length = 40;  // metres: more than a camera sees of what stands beside the track
    constexpr float least = 25;   // metres from the usual camera to what stands right beside the track
    // What lies equally deep stands in the same patch, so that it can be drawn together.
    const int row = std::max(static_cast<int>(std::ceil(std::log2((depth + usualDistance) / least))), 0);
    const int stretch = static_cast<int>(std::floor(x / length));
    Patch*& patch = stretches[{row, stretch}];
    if (!patch)
        patch = &patches.emplace_back(
            Patch{.left = x, .right = x, .depth = std::ldexp(least, row) - usualDistance});
    patch->left = std::min(patch->left, x - radius);
    patch->right = std::max(patch->right, x + radius);
    return *patch;
}

SceneryBuilder::Sight SceneryBuilder::Sight::Of(const Camera& camera) {
    constexpr float steepest = 0.2f;  // of a ray, for each metre of its way: who looks aside sees no end
    Sight sight{camera.object().transform.position(), 0, 0};
    const Vector2 size(camera.pixelWidth(), camera.pixelHeight());
    const Vector2 corner = Vector2(camera.viewport.x, camera.viewport.y) /
                           Vector2(camera.viewport.width, camera.viewport.height) * size;
    for (const Vector2 share : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
        const Vector3 way = camera.ScreenToRay(corner + share * size).direction;
        const float slope = way.x / std::max(way.z, steepest);
        sight.left = std::min(sight.left, slope);
        sight.right = std::max(sight.right, slope);
    }
    return sight;
}

bool SceneryBuilder::Patch::IsIn(const Sight& sight, float margin) const {
    const float distance = std::max(depth - sight.place.z, 0.0f);
    return left - margin < sight.place.x + sight.right * distance &&
           right + margin > sight.place.x + sight.left * distance;
}

// From the look back at those who wait to the one ahead of those who ride.
SceneryBuilder::Sight SceneryBuilder::start() const {
    return {{level.levelData().startLinePosition(), 0, -usualDistance}, -1.6f, 1.2f};
}

bool SceneryBuilder::BuildNext(const Sight& sight, float margin) {
    const auto next = std::ranges::find_if(
        patches, [&](const Patch& patch) { return !patch.object && patch.IsIn(sight, margin); });
    if (next == patches.end()) return false;
    next->object = SceneObject::Create("Patch", &root);
    Build(*next);
    return true;
}

void SceneryBuilder::RemoveBeyond(const Sight& sight, float margin) {
    for (Patch& patch : patches)
        if (patch.object && !patch.IsIn(sight, margin) && !patch.IsIn(start(), margin))
            patch.object->Remove(), patch.object = nullptr;
}

void SceneryBuilder::Build(const Patch& patch) const {
    if (patch.tile) BuildTile(*patch.tile, patch.left, *patch.object);
    Batcher batcher;
    for (const Thing& thing : patch.things) BuildThing(thing, batcher, *patch.object);
    batcher.Build(*patch.object);
    for (const auto& [effect, x, depth] : patch.effects)
        if (const auto height = landscape.HeightAt(x, depth))
            effect->Instantiate(&*patch.object).transform.SetLocalPosition({x, *height, depth});
}

void SceneryBuilder::BuildTile(const Model::Part& piece, float x, SceneObject& parent) const {
    MeshData bent = landscape.Bend(piece.mesh->data(), glm::translate(glm::mat4(1), {x, 0, 0}));
    MeshData shadow;
    if (piece.mesh->bounds().max.z < farthestShadow) shadow = Landscape::ShadowOf(bent, sunlight);
    if (piece.name == shown.tiles.front()) {
        PaintTrack(bent);
        DeepenCut(bent, piece.mesh->data());
    }
    ShowLand(piece, std::move(bent), std::move(shadow), parent);
}

void SceneryBuilder::ShowLand(const Model::Part& piece, MeshData land, MeshData shadow,
                              SceneObject& parent) const {
    // A camera draws only the slices that it sees.
    const float width = 1.4f * usualSight * (std::max(land.bounds().centre().z, 0.0f) + usualDistance);
    const auto showWithout = [&](bool Renderer::*ability, std::string_view name, MeshData mesh) {
        for (MeshData& slice : MeshData::Slice(std::move(mesh), width)) {
            SceneObject& shown =
                Show(parent, name, std::make_shared<Mesh>(std::move(slice)), piece.materials);
            shown.Find<MeshRenderer>()->*ability = false;
        }
    };
    showWithout(&Renderer::castsShadow, piece.name, std::move(land));
    if (!shadow.positions.empty()) showWithout(&Renderer::isSeen, "Shadow", std::move(shadow));
}

// The earth below the track has no lower edge that anybody could see, however steep the track rises.
void SceneryBuilder::DeepenCut(MeshData& track, const MeshData& tile) const {
    constexpr float overlap = 0.15f;  // metres of the cut behind the lip above it; else one sees between them
    constexpr float row = 1;          // metres in which the last corners of the cut lie, and no others
    std::vector<bool> isCut(track.positions.size());
    for (const uint32_t corner : track.parts.back()) isCut[corner] = true;
    for (size_t i = 0; i < track.positions.size(); ++i) track.positions[i].y += isCut[i] ? overlap : 0;
    const float edge = tile.bounds().min.y + row;
    for (size_t i = 0; i < track.positions.size(); ++i) {
        if (tile.positions[i].y > edge) continue;
        track.uvs[i].y += (bottom - track.positions[i].y) / textureHeight;
        track.positions[i].y = bottom;
    }
}

void SceneryBuilder::PaintTrack(MeshData& track) const {
    constexpr float lane = 1.2f, edge = 1.7f;  // depths between which the surface goes over into dirt
    float x = std::numeric_limits<float>::quiet_NaN();
    TrackMaterialProportions surface;
    for (size_t i = 0; i < track.positions.size(); ++i) {
        if (x != track.positions[i].x) surface = level.GetTrackMaterialProportions(x = track.positions[i].x);
        const float share = InverseLerp(edge, lane, std::abs(track.positions[i].z));
        const Vector3 tint = Lerp(Vector3(1), scenery.sandTint, surface.sand01() * share) *
                             Lerp(Vector3(1), scenery.mudTint, surface.mud01() * share);
        track.colours[i] = track.colours[i] * Colour{tint.x, tint.y, tint.z, 1};
        track.uvs[i].y += level.GetCachedElevation(x) / textureHeight;  // layers of earth lie level
    }
}

void SceneryBuilder::BuildThing(const Thing& thing, Batcher& batcher, SceneObject& parent) const {
    const Model::Part& piece = *thing.piece;
    const Bounds& box = piece.mesh->bounds();
    const auto relief = landscape.ReliefAt(thing.x, thing.depth);
    const bool isTall = box.size().y * thing.size > 1;
    if (!relief || (isTall && IsNearSign(thing.x, thing.depth))) return;

    Vector3 place(thing.x, *relief + thing.height, thing.depth);
    if (!thing.layer->bends) {
        const Landscape::Spot land = landscape.At(thing.x, thing.depth);
        if (std::abs(land.slopeX) > std::tan(glm::radians(thing.layer->maxTiltDegrees))) return;
        // It stands upright, and no corner of its foot hangs in the air.
        const float radius = std::max(box.size().x, box.size().z) / 2 * thing.size;
        place.y += land.height - radius * std::abs(land.slopeX);
    }
    const glm::mat4 matrix =
        glm::scale(glm::translate(glm::mat4(1), place) * glm::mat4_cast(AngleAxis(thing.turn, {0, 1, 0})),
                   Vector3(thing.size));
    MeshData mesh = thing.layer->bends ? landscape.Bend(piece.mesh->data(), matrix)
                                       : Landscape::Move(piece.mesh->data(), matrix);
    if (piece.materials.size() == 1)
        batcher.Add(mesh, piece.materials.front());
    else if (IsHill(box))
        ShowLand(piece, mesh, Landscape::ShadowOf(mesh, sunlight), parent);
    else
        Show(parent, piece.name, std::make_shared<Mesh>(std::move(mesh)), piece.materials);
}

bool SceneryBuilder::IsNearSign(float x, float depth) const {
    constexpr float left = 6, right = 2, back = 5;  // metres around the line
    const LevelData& data = level.levelData();
    return depth < back &&
           std::ranges::any_of(std::array{data.startLinePosition(), data.finishLineWorldPosition()},
                               [x](float line) { return line - left < x && x < line + right; });
}

// The feet of their posts stand on the ground, and what the posts carry stays level.
void SceneryBuilder::BuildSigns() const {
    constexpr float foot = 0.6f, carried = 2;  // metres above the ground
    const LevelData& data = level.levelData();
    for (const auto& [name, x] : {std::pair("Start", data.startLinePosition()),
                                  {"Finish", data.finishLineWorldPosition()},
                                  {"Barrier", level.endGate()->center.x}}) {
        const Model::Part& piece = Piece(name);
        const float height = level.GetCachedElevation(x);
        MeshData mesh = piece.mesh->data();
        for (Vector3& position : mesh.positions)
            position.y += (landscape.At(x + position.x, position.z).height - height) *
                          InverseLerp(carried, foot, position.y);
        Show(root, name, std::make_shared<Mesh>(std::move(mesh)), piece.materials)
            .transform.SetLocalPosition({x, height, 0});
    }
}

// All arms are one mesh, each with its hinge as a bone.
void SceneryBuilder::BuildGates() const {
    const Model::Part& arm = Piece("Arm");
    auto& shown = SceneObject::Create(arm.name, &root).Add<SkinnedMeshRenderer>();
    MeshData arms;
    for (const StartGate& gate : level.startLine().gates()) {
        const glm::mat4& place = gate.hinge().transform.matrix();
        arms.Append(arm.mesh->data(), place);
        arms.bones.resize(arms.positions.size(), {static_cast<uint8_t>(shown.bones.size()), 0, 0, 0});
        arms.weights.resize(arms.positions.size(), {1, 0, 0, 0});
        arms.bindPoses.push_back(glm::inverse(place));
        shown.bones.emplace_back(gate.hinge());
    }
    shown.mesh = std::make_shared<Mesh>(std::move(arms));
    shown.materials = arm.materials;
}

void SceneryBuilder::BuildLines() const {
    const auto paint = std::make_shared<Material>();
    const int laps = level.levelData().trackData.laps;
    for (int completedLaps = -1; completedLaps < laps; ++completedLaps) {
        const int columns = completedLaps == laps - 1 ? 4 : 2;
        const float x = level.GetNextLapLinePositionX(completedLaps);
        Show(root, "Line", std::make_shared<Mesh>(LineAt(level, x, columns)), {paint});
    }
}
