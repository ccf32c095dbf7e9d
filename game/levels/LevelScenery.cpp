#include "game/levels/LevelScenery.h"

#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/data/FormatError.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"
#include "game/levels/Batcher.h"
#include "game/levels/Landscape.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/StartLine.h"

#include <algorithm>
#include <array>
#include <functional>
#include <limits>
#include <stdexcept>

#include <glm/gtc/matrix_transform.hpp>

using namespace Engine;

ENGINE_TYPE(LevelScenery)

namespace {

constexpr double workPerFrame = 0.012;  // seconds
constexpr float farthestShadow = 100;   // what reaches farther into the depth than this casts none
constexpr float runOut = 40;            // metres of ground that one sees behind the barrier

// How far a camera beside the track sees to either side at a depth: wide screens have 2.2 times their height.
float ViewAt(float depth) {
    return (std::max(depth, 0.0f) + 16) * 0.325f * 2.2f;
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

/// Builds the scenery of one level.
class SceneryBuilder {
public:
    SceneryBuilder(const LevelScenery& scenery, const Level& level, SceneObject& root);

    /// Everything there is to do, in small parts. They must be done in their order.
    std::vector<std::function<void()>> Steps();

private:
    void Repaint(const LevelScenery::Paint& paint);
    const Model::Part& Piece(std::string_view name) const;
    SceneObject& Show(std::string_view name, std::shared_ptr<Mesh> mesh,
                      std::vector<std::shared_ptr<Material>> materials) const;
    SceneObject& Show(const Model::Part& piece) const {
        return Show(piece.name, piece.mesh, piece.materials);
    }

    float Draw(const Vector2& range) { return random.Float(range.x, range.y); }

    void PlaceTile(const Model::Part& piece, float x) const;
    void PaintTrack(MeshData& track) const;
    void PlaceLayer(const LevelScenery::Layer& layer);
    bool IsNearSign(float x, float depth) const;
    void PlaceEffect(const LevelScenery::Effect& effect);
    void PlaceSigns() const;
    void PlaceGates() const;
    void PlaceLines() const;

    const LevelScenery& scenery;
    LevelScenery::Look shown;         ///< what is there always and in this variation
    std::vector<Model::Part> pieces;  ///< of the model, in the variation's colours
    const Level& level;
    SceneObject& root;
    Landscape landscape;
    Batcher batcher;
    Random random;
    const float end;  ///< x at which the track is no longer seen
};

SceneryBuilder::SceneryBuilder(const LevelScenery& scenery, const Level& level, SceneObject& root)
    : scenery(scenery),
      shown{{}, scenery.tiles, scenery.layers, scenery.effects, {}},
      pieces(scenery.model->parts),
      level(level),
      root(root),
      landscape(level),
      random(static_cast<uint64_t>(level.levelData().seed)),
      end(level.endGate()->center.x + runOut) {
    const auto* effects = level.object().Find<LevelEffects>();
    for (const LevelScenery::Look& look : scenery.looks) {
        if (!effects || !std::ranges::count(look.variations, effects->currentSetting().variation)) continue;
        shown.tiles.insert(shown.tiles.end(), look.tiles.begin(), look.tiles.end());
        shown.layers.insert(shown.layers.end(), look.layers.begin(), look.layers.end());
        shown.effects.insert(shown.effects.end(), look.effects.begin(), look.effects.end());
        for (const LevelScenery::Paint& paint : look.paints) Repaint(paint);
    }
}

void SceneryBuilder::Repaint(const LevelScenery::Paint& paint) {
    std::shared_ptr<Material> painted;
    for (Model::Part& piece : pieces)
        for (std::shared_ptr<Material>& material : piece.materials) {
            if (material->name != paint.material) continue;
            if (!painted) {
                painted = std::make_shared<Material>(*material);
                painted->SetNumber("_Repaint", paint.share);
                painted->SetColour("_Dark", paint.dark);
                painted->SetColour("_Bright", paint.bright);
                for (const auto& [property, value] : {std::pair("_Rough", paint.rough),
                                                      {"_Gloss", paint.gloss},
                                                      {"_Glow", paint.glow},
                                                      {"_Grain", paint.grain}})
                    if (value) painted->SetNumber(property, *value);
            }
            material = painted;
        }
    if (!painted) throw FormatError("The scenery has no material " + paint.material);
}

std::vector<std::function<void()>> SceneryBuilder::Steps() {
    std::vector<std::function<void()>> steps;
    for (const std::string& name : shown.tiles) {
        const Model::Part& piece = Piece(name);
        landscape.AddRelief(piece.mesh->data());
        const Bounds& box = piece.mesh->bounds();
        const float length = box.size().x, view = ViewAt(box.max.z);
        if (length < 1) throw FormatError("The piece " + name + " is too short for a tile");
        for (float x = std::floor(-view / length) * length; x < end + view; x += length)
            steps.emplace_back([this, &piece, x] { PlaceTile(piece, x); });
    }
    for (const LevelScenery::Layer& layer : shown.layers)
        steps.emplace_back([this, &layer] { PlaceLayer(layer); });
    for (const LevelScenery::Effect& effect : shown.effects)
        steps.emplace_back([this, &effect] { PlaceEffect(effect); });
    steps.emplace_back([this] { batcher.Build(root); });
    steps.emplace_back([this] { PlaceSigns(), PlaceGates(), PlaceLines(); });
    return steps;
}

const Model::Part& SceneryBuilder::Piece(std::string_view name) const {
    const auto piece = std::ranges::find(pieces, name, &Model::Part::name);
    if (piece == pieces.end() || !piece->mesh)
        throw FormatError("The scenery has no piece " + std::string(name));
    return *piece;
}

SceneObject& SceneryBuilder::Show(std::string_view name, std::shared_ptr<Mesh> mesh,
                                  std::vector<std::shared_ptr<Material>> materials) const {
    SceneObject& thing = SceneObject::Create(name, &root);
    auto& renderer = thing.Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.materials = std::move(materials);
    renderer.isStill = true;
    return thing;
}

void SceneryBuilder::PlaceTile(const Model::Part& piece, float x) const {
    MeshData bent = landscape.Bend(piece.mesh->data(), glm::translate(glm::mat4(1), {x, 0, 0}));
    if (piece.name == shown.tiles.front()) PaintTrack(bent);
    SceneObject& tile = Show(piece.name, std::make_shared<Mesh>(std::move(bent)), piece.materials);
    tile.Find<MeshRenderer>()->castsShadow = piece.mesh->bounds().max.z < farthestShadow;
}

void SceneryBuilder::PaintTrack(MeshData& track) const {
    constexpr float lane = 1.2f, edge = 1.7f;  // depths between which the surface goes over into dirt
    constexpr float textureHeight = 7.5f;      // metres; art/world/level.py says the same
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

void SceneryBuilder::PlaceLayer(const LevelScenery::Layer& layer) {
    const float view = ViewAt(layer.depth.y);
    for (float x = -view; x < end + view; x += std::max(Draw(layer.distance), 0.1f)) {
        const auto choice = static_cast<size_t>(random.Int(0, static_cast<int>(layer.pieces.size())));
        const float depth = Draw(layer.depth), size = Draw(layer.size), height = Draw(layer.height);
        const float turn = random.Float(-layer.turn, layer.turn);
        const Model::Part& piece = Piece(layer.pieces.at(choice));
        const auto relief = landscape.ReliefAt(x, depth);
        const bool isTall = piece.mesh->bounds().size().y * size > 1;
        if (!relief || (isTall && IsNearSign(x, depth))) continue;

        const glm::mat4 place = glm::translate(glm::mat4(1), Vector3(x, *relief + height, depth)) *
                                glm::mat4_cast(AngleAxis(turn, {0, 1, 0}));
        MeshData bent = landscape.Bend(piece.mesh->data(), glm::scale(place, Vector3(size)));
        if (piece.materials.size() == 1)
            batcher.Add(bent, piece.materials.front(), x);
        else
            Show(piece.name, std::make_shared<Mesh>(std::move(bent)), piece.materials);
    }
}

bool SceneryBuilder::IsNearSign(float x, float depth) const {
    constexpr float left = 6, right = 2, back = 5;  // metres around the line
    const LevelData& data = level.levelData();
    return depth < back &&
           std::ranges::any_of(std::array{data.startLinePosition(), data.finishLineWorldPosition()},
                               [x](float line) { return line - left < x && x < line + right; });
}

void SceneryBuilder::PlaceEffect(const LevelScenery::Effect& effect) {
    const auto source = Resources::Load<Template>(effect.path);
    if (!source) throw FormatError("The scenery has no effect " + effect.path);
    const float view = ViewAt(effect.depth.y);
    for (float x = -view; x < end + view; x += std::max(Draw(effect.distance), 1.0f)) {
        const float depth = Draw(effect.depth);
        if (const auto height = landscape.HeightAt(x, depth))
            source->Instantiate(&root).transform.SetLocalPosition({x, *height, depth});
    }
}

void SceneryBuilder::PlaceSigns() const {
    const LevelData& data = level.levelData();
    for (const auto& [name, x] : {std::pair("Start", data.startLinePosition()),
                                  {"Finish", data.finishLineWorldPosition()},
                                  {"Barrier", level.endGate()->center.x}})
        Show(Piece(name)).transform.SetLocalPosition({x, level.GetCachedElevation(x), 0});
}

void SceneryBuilder::PlaceGates() const {
    for (const StartGate& gate : level.startLine().gates()) {
        gate.hinge().RemoveChildren();  // of an earlier build
        SceneObject& arm = Show(Piece("Arm"));
        arm.SetParent(&gate.hinge());
        arm.Find<MeshRenderer>()->isStill = false;
    }
}

void SceneryBuilder::PlaceLines() const {
    const auto paint = std::make_shared<Material>();
    const int laps = level.levelData().trackData.laps;
    for (int completedLaps = -1; completedLaps < laps; ++completedLaps) {
        const int columns = completedLaps == laps - 1 ? 4 : 2;
        const float x = level.GetNextLapLinePositionX(completedLaps);
        Show("Line", std::make_shared<Mesh>(LineAt(level, x, columns)), {paint});
    }
}

}  // namespace

Promise<> LevelScenery::Build() {
    if (root) root->Remove();
    const Ref<SceneObject> own = root = SceneObject::Create("Scenery", &object());
    SceneryBuilder builder(*this, *object().Find<Level>(), *own);

    const Clock& clock = Application::Current().clock;
    double frameEnd = clock.realTime() + workPerFrame;
    for (const auto& step : builder.Steps()) {
        step();
        if (clock.realTime() < frameEnd) continue;
        co_await NextFrame();
        if (own != root) throw std::runtime_error("The scenery was built anew before it was complete");
        frameEnd = clock.realTime() + workPerFrame;
    }
}
