#include "game/levels/LevelScenery.h"

#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/data/FormatError.h"
#include "engine/data/Type.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"
#include "game/levels/Batcher.h"
#include "game/levels/Landscape.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"

#include <algorithm>
#include <functional>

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

float Draw(Random& random, const Vector2& range) {
    return random.Float(range.x, range.y);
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

}  // namespace

Promise<> LevelScenery::Build(Ref<Level> newLevel) {
    level = newLevel;
    if (root) root->Remove();
    root = SceneObject::Create("Scenery", &object());

    Landscape landscape(*level);
    Batcher batcher;
    Random random(static_cast<uint64_t>(level->levelData().seed));
    const float end = level->endGate()->center.x + runOut;
    std::vector<std::function<void()>> steps;
    for (const std::string& name : tiles) {
        const Model::Part& piece = Piece(name);
        landscape.AddRelief(piece.mesh->data());
        const Bounds& box = piece.mesh->bounds();
        const float length = box.size().x, view = ViewAt(box.max.z);
        for (float x = std::floor(-view / length) * length; x < end + view; x += length)
            steps.emplace_back([&, x] { PlaceTile(piece, landscape, x); });
    }
    for (const Layer& layer : layers)
        steps.emplace_back([&] { PlaceLayer(layer, landscape, end, random, batcher); });
    steps.emplace_back([&] { batcher.Build(*root); });
    steps.emplace_back([&] { PlaceStructures(); });

    const Clock& clock = Application::Current().clock;
    double frameEnd = clock.realTime() + workPerFrame;
    for (const auto& step : steps) {
        step();
        if (clock.realTime() < frameEnd) continue;
        co_await NextFrame();
        frameEnd = clock.realTime() + workPerFrame;
    }
}

const Model::Part& LevelScenery::Piece(const std::string& name) const {
    const auto piece = std::ranges::find(model->parts, name, &Model::Part::name);
    if (piece == model->parts.end() || !piece->mesh) throw FormatError("The scenery has no piece " + name);
    return *piece;
}

void LevelScenery::PlaceTile(const Model::Part& piece, const Landscape& landscape, float x) const {
    MeshData bent = landscape.Bend(piece.mesh->data(), x);
    if (piece.name == tiles.front()) Tint(bent);
    MeshRenderer& renderer = Show(piece.name, std::make_shared<Mesh>(std::move(bent)), piece.materials);
    renderer.castsShadow = piece.mesh->bounds().max.z < farthestShadow;
}

void LevelScenery::PlaceLayer(const Layer& layer, const Landscape& landscape, float end, Random& random,
                              Batcher& batcher) const {
    const float view = ViewAt(layer.depth.y);
    for (float x = -view; x < end + view; x += Draw(random, layer.distance)) {
        const auto choice = random.Int(0, static_cast<int>(layer.pieces.size()));
        const float depth = Draw(random, layer.depth), size = Draw(random, layer.size);
        const float height = Draw(random, layer.height), turn = random.Float(-layer.turn, layer.turn);
        const auto ground = landscape.HeightAt(x, depth);
        if (!ground) continue;

        const Model::Part& piece = Piece(layer.pieces[static_cast<size_t>(choice)]);
        const Vector3 position(x, *ground + height, depth);
        const Quaternion rotation = AngleAxis(turn, {0, 1, 0});
        if (piece.materials.size() == 1) {
            const glm::mat4 place = glm::translate(glm::mat4(1), position) * glm::mat4_cast(rotation);
            batcher.Add(piece, glm::scale(place, Vector3(size)));
        } else {
            Transform& place = Show(piece.name, piece.mesh, piece.materials).object().transform;
            place.SetLocalPosition(position);
            place.SetLocalRotation(rotation);
            place.SetLocalScale(Vector3(size));
        }
    }
}

void LevelScenery::Tint(MeshData& track) const {
    constexpr float lane = 1.2f, edge = 1.7f;  // depths between which the surface goes over into dirt
    for (size_t i = 0; i < track.positions.size(); ++i) {
        const Vector3& position = track.positions[i];
        const float share = InverseLerp(edge, lane, std::abs(position.z));
        if (share == 0) continue;
        const auto surface = level->GetTrackMaterialProportions(position.x);
        const Vector3 tint = Lerp(Vector3(1), sandTint, surface.sand01() * share) *
                             Lerp(Vector3(1), mudTint, surface.mud01() * share);
        track.colours[i] = track.colours[i] * Colour{tint.x, tint.y, tint.z, 1};
    }
}

MeshRenderer& LevelScenery::Show(std::string_view name, std::shared_ptr<Mesh> mesh,
                                 std::vector<std::shared_ptr<Material>> materials) const {
    auto& renderer = SceneObject::Create(name, root).Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.materials = std::move(materials);
    return renderer;
}

void LevelScenery::PlaceStructures() const {
    const LevelData& data = level->levelData();
    for (const auto& [name, x] : {std::pair("Start", data.startLinePosition()),
                                  {"Finish", data.finishLineWorldPosition()},
                                  {"Barrier", level->endGate()->center.x}}) {
        const Model::Part& piece = Piece(name);
        Show(name, piece.mesh, piece.materials)
            .object()
            .transform.SetLocalPosition({x, level->GetCachedElevation(x), 0});
    }
    const Model::Part& arm = Piece("Arm");
    for (const StartGate& gate : level->startLine().gates()) {
        gate.hinge().RemoveChildren();
        Show(arm.name, arm.mesh, arm.materials).object().SetParent(&gate.hinge());
    }
    const auto paint = std::make_shared<Material>();
    for (int lap = -1; lap < data.trackData.laps; ++lap) {
        const int columns = lap == data.trackData.laps - 1 ? 4 : 2;
        Show("Line", std::make_shared<Mesh>(LineAt(*level, data.GetNextLapLinePositionX(lap), columns)),
             {paint});
    }
}
