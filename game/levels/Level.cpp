#include "game/levels/Level.h"

#include "engine/bodies/BoxCollider.h"
#include "engine/bodies/HeightCollider.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/foundation/DebugStopwatch.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/LevelScenery.h"
#include "game/levels/RaceBounds.h"
#include "game/levels/StartLine.h"
#include "game/levels/TrackRules.h"
#include "game/simulation/PhysicsScale.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Engine::SceneObject;
using Engine::Vector3;

ENGINE_TYPE(Level)

namespace {

// A respawn point needs this much ground in front of the racer that is nearly even.
constexpr size_t evenSamples = 20;
constexpr float evenHeight = 1;
constexpr float evenLength = static_cast<float>(evenSamples - 1) * Level::vertexSpacing;
// His front wheel stands a little farther on, and needs a metre before it without a wall.
constexpr float freeLength = 5.2f;

// The sign beside a line, and the beam that reaches over the track. All environments build theirs to these
// measures, which art/world/props.py has, too.
void AddArch(SceneObject& place) {
    SceneObject& arch = SceneObject::Create("Arch", &place);
    arch.layer = Engine::Layers::Obstacle;
    for (const auto& [centre, size] : {std::pair(Vector3(0, 4.35f, 0.67f), Vector3(0.3f, 0.34f, 5.15f)),
                                       {{-2, 3.2f, 2.9f}, {4.3f, 1.2f, 0.3f}}}) {
        auto& box = arch.Add<Engine::BoxCollider>();
        box.centre = centre;
        box.size = size;
    }
}

}  // namespace

void Level::OnCreate() {
    line = SceneObject::Create("StartLine", &object()).Add<StartLine>();
    finish = SceneObject::Create("FinishLine", &object());
    for (SceneObject* place : {&line->object(), &*finish}) AddArch(*place);
    ground = SceneObject::Create("Ground", &object()).Add<Engine::HeightCollider>();
}

void Level::SetLevelData(const LevelData& data) {
    LevelData copy = data;
    BuildCourse(copy.trackData, vertexSpacing);

    // What stands there belongs to the ground of before.
    if (auto* scenery = object().Find<LevelScenery>()) scenery->Clear();
    content = std::move(copy);
    slopes.assign(content.trackData.cachedHeights.size(), std::numeric_limits<float>::quiet_NaN());
    const auto last = static_cast<size_t>(std::ceil(content.trackData.totalTrackLength() / vertexSpacing));
    heights.resize(last + 1);
    for (size_t i = 0; i <= last; ++i) heights[i] = GetCachedElevation(vertexSpacing * static_cast<float>(i));
    InvalidateCollisionStructure();

    const auto place = [this](SceneObject& thing, float x) {
        thing.transform.SetLocalPosition({x, GetCachedElevation(x), 0});
    };
    place(line->object(), content.startLinePosition());
    place(*finish, content.finishLineWorldPosition());
    BuildCollider();
}

// The track lies between two walls that lean outwards.
void Level::BuildCollider() {
    constexpr float front = -2, back = 2.3f;                            // depths of the track's edges
    constexpr float width = back - front, wallHeight = width * 10 / 3;  // metres
    constexpr float runOut = 50;                                        // metres behind the wall at the end
    constexpr size_t step = 2;                                          // samples from one column to the next
    constexpr float spacing = vertexSpacing * step;
    // The finish may lie behind the course, which goes on level there.
    const float courseEnd = vertexSpacing * static_cast<float>(heights.size());
    const auto columns = static_cast<size_t>((std::max(courseEnd, endGate()->center.x) + runOut) / spacing);
    std::vector<float> net;
    net.reserve(4 * columns);
    for (const float lift : {wallHeight, 0.0f, 0.0f, wallHeight})
        for (size_t i = 0; i < columns; ++i)
            net.push_back(heights[std::min(i * step, heights.size() - 1)] + lift);
    ground->centre = {spacing * static_cast<float>(columns - 1) / 2, 0, (front + back) / 2};
    ground->SetHeights(std::move(net), columns, {spacing, width});
}

Engine::Promise<> Level::Build(LevelData data) {
    built = BuildAll(std::move(data));
    return *built;
}

Engine::Promise<> Level::BuildAll(LevelData data) {
    const DebugStopwatch stopwatch;
    SetLevelData(data);
    if (auto* effects = object().Find<LevelEffects>())
        effects->SetVariation(content.meta ? content.meta->environmentVariation : std::string());
    if (auto* scenery = object().Find<LevelScenery>()) co_await scenery->Build();
    stopwatch.Report("The level was built in {0}");
}

Engine::Vector2 Level::heightScale() const {
    return Engine::Vector2(vertexSpacing, 1) * PhysicsScale::meters2Verlet;
}

float Level::GetSlope(float x) const {
    const float position = std::max(x / content.trackData.cachedHeightsStep, 0.0f);
    const auto i = static_cast<size_t>(position);
    const auto slopeAt = [this](size_t sample) {
        if (std::isnan(slopes[sample])) slopes[sample] = content.trackData.GetSampledSlope(sample);
        return slopes[sample];
    };
    if (i + 1 >= slopes.size()) return slopeAt(slopes.size() - 1);
    return Engine::Lerp(slopeAt(i), slopeAt(i + 1), position - static_cast<float>(i));
}

TrackMaterialProportions Level::GetTrackMaterialProportions(float x) const {
    return content.trackData.GetMaterialProportions(x);
}

float Level::SnapToGridPositionX(float x) {
    return Engine::Round(x / vertexSpacing) * vertexSpacing;
}

bool Level::HasWall(float from, float to) const {
    constexpr float lowest = 0.15f;  // from one sample to the next; no ramp of the game's levels has as much
    const auto sampleAt = [&](float x) {
        return std::clamp<ptrdiff_t>(std::lround(std::ceil(x / vertexSpacing)), 1, std::ssize(heights) - 1);
    };
    const auto isStep = [](float a, float b) { return std::abs(b - a) >= lowest; };
    const auto end = heights.begin() + sampleAt(to) + 1;
    return std::adjacent_find(heights.begin() + sampleAt(from) - 1, end, isStep) != end;
}

// In front of the wall he would not get up it again, or fall down it once more.
std::optional<Level::RespawnPoint> Level::FindPlaceBehindWall(float fallX) const {
    float x = fallX;
    while (!HasWall(x, x))
        if ((x -= vertexSpacing) <= fallX - evenLength) return {};
    return FindPlaceBehind(x);
}

std::optional<Level::RespawnPoint> Level::FindPlaceBehindNextWall(float x) const {
    constexpr float farthestThrow = 3;  // back from a wall that he has ridden into
    constexpr float farthestBack = 5;  // of a table whose front holds him, and which is too short to stand on
    const float finish = content.finishLineWorldPosition() - freeLength;
    float end = x + farthestThrow;
    for (float wall = x; wall < std::min(end, finish); wall += vertexSpacing) {
        if (!HasWall(wall, wall)) continue;
        if (const auto place = FindPlaceBehind(wall)) return place;
        end = x + farthestBack;
    }
    return {};
}

std::optional<Level::RespawnPoint> Level::FindPlaceBehind(float wall) const {
    const float x = wall + vertexSpacing;
    if (HasWall(x, x + freeLength)) return {};
    float lowest = GetCachedElevation(x), highest = lowest;
    for (float way = 0; way <= evenLength; way += vertexSpacing) {
        lowest = std::min(lowest, GetCachedElevation(x + way));
        highest = std::max(highest, GetCachedElevation(x + way));
    }
    return RespawnPoint{x + 2, highest - lowest};
}

Level::RespawnPoint Level::FindGoodRespawnPosition(float positionX) const {
    if (const auto behindWall = FindPlaceBehindWall(positionX)) return *behindWall;
    const float start = content.startLinePosition();
    std::vector<float> passed;  // heights from the position backwards
    const float end = content.trackData.totalTrackLength();
    for (float x = std::min(positionX, end); x > start; x -= vertexSpacing) {
        passed.push_back(GetCachedElevation(x));
        if (passed.size() < evenSamples) continue;
        const auto [lowest, highest] = std::minmax_element(passed.end() - evenSamples, passed.end());
        if (*highest - *lowest < evenHeight && !HasWall(x, x + freeLength))
            return {x + 2, *highest - *lowest};
    }
    // The ground before the start line is level, but a wall may stand right behind it.
    for (size_t i = 1; i < evenSamples; ++i) {
        const float rise = GetCachedElevation(start + static_cast<float>(i) * vertexSpacing);
        if (std::abs(rise - GetCachedElevation(start)) >= evenHeight)
            return {start - static_cast<float>(evenSamples) * vertexSpacing, 0};
    }
    return {start, 0};
}

std::optional<LevelGround::EndGate> Level::endGate() const {
    constexpr Engine::Vector2 halfSize(0.45f, 2);  // it rises 3 m and reaches 1 m into the ground
    const float x = content.finishLineWorldPosition() + RaceBounds::runOut;
    return EndGate{{x, GetCachedElevation(x) + 1}, halfSize};
}
