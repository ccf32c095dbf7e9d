#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Describe.h"
#include "game/levels/LevelData.h"
#include "game/simulation/LevelGround.h"

namespace Engine {
class HeightCollider;
}

class StartLine;

/// A level that is ridden. All x are in metres on the course, from the start of its start extent; heights are
/// in metres, too.
///
/// SetLevelData is enough for everybody who does not look: racers, computer drivers, tools and tests. Build
/// also makes what one sees, when the level's object has a LevelScenery.
///
/// Rigid bodies find a ground to fall on, between walls that keep them on the track. The arches over the
/// start and the finish line stand on the layer Obstacle.
class Level : public Engine::Component, public LevelGround {
public:
    static constexpr float vertexSpacing = 0.2f;  ///< metres between two height samples

    /// Takes a copy of a level and works out everything below; the start line moves to its place. Raises an
    /// Engine::FormatError when nobody could ride the track.
    void SetLevelData(const LevelData& data);
    /// The same, and then the scenery over several frames. What goes wrong rejects the promise.
    Engine::Promise<> Build(LevelData data);
    bool isBuilding() const { return built && built->isPending(); }

    const LevelData& levelData() const { return content; }

    /// The start line with its gates. It is there from the start, and moves to its place with each new track.
    StartLine& startLine() const { return *line; }

    // --- The ground

    /// The height of the track: as its curves have it, or much quicker between the samples.
    float GetElevation(float x) const { return content.trackData.GetElevation(x); }
    float GetCachedElevation(float x) const { return content.trackData.GetCachedElevation(x); }
    /// 0.5 is level; 0.75 rises and 0.25 falls by 45 degrees.
    float GetSlope(float x) const override;
    TrackMaterialProportions GetTrackMaterialProportions(float x) const override;
    /// The nearest sample's x.
    static float SnapToGridPositionX(float x);

    const std::vector<float>& heightData() const override { return heights; }
    Engine::Vector2 heightScale() const override;

    // --- Lines and places

    /// The line that a racer crosses next after so many laps: the start line for -1, the finish line after
    /// all laps but one. The previous one lies a lap before it.
    float GetNextLapLinePositionX(int completedLaps) const {
        return content.GetNextLapLinePositionX(completedLaps);
    }
    float GetPreviousLapLinePositionX(int completedLaps) const {
        return content.GetPreviousLapLinePositionX(completedLaps);
    }

    struct RespawnPoint {
        float x;
        float safetyMargin;  ///< how much the ground rises and falls there
    };
    /// The nearest place, at an x or behind it, where the ground is even enough to go on. Right behind a wall
    /// it may lie a little ahead.
    RespawnPoint FindGoodRespawnPosition(float x) const;
    /// The same behind the next wall, for who does not get over it. None where none is so near that it may
    /// have thrown him there.
    std::optional<RespawnPoint> FindPlaceBehindNextWall(float x) const;

    /// The wall that ends the run-out behind the finish.
    std::optional<EndGate> endGate() const override;

    void OnCreate() override;

    ENGINE_DESCRIBE(Level, (Engine::Component))

private:
    Engine::Promise<> BuildAll(LevelData data);
    void BuildCollider();
    /// Whether the ground rises or falls between two places in a step that no wheel rolls over.
    bool HasWall(float from, float to) const;
    std::optional<RespawnPoint> FindPlaceBehindWall(float fallX) const;
    /// None where he would stand before the next one.
    std::optional<RespawnPoint> FindPlaceBehind(float wall) const;

    LevelData content;
    std::vector<float> heights;  ///< one for each sample
    /// The same; NaN until somebody rides there, since a long track has too many for one frame.
    mutable std::vector<float> slopes;
    Engine::Ref<StartLine> line;
    Engine::Ref<Engine::SceneObject> finish;  ///< stands at the finish line
    Engine::Ref<Engine::HeightCollider> ground;
    std::optional<Engine::Promise<>> built;  ///< of the last build
};
