#pragma once

#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Template.h"
#include "game/levels/Batcher.h"
#include "game/levels/Landscape.h"
#include "game/levels/LevelScenery.h"

#include <deque>
#include <map>
#include <vector>

namespace Engine {
class Camera;
}

/// Builds what one sees of a level, but only around the place from which one looks: neither the time that it
/// takes nor its memory grow with the length of a track. Whatever was taken away comes back as it was.
class SceneryBuilder {
public:
    /// Where somebody looks from, and how far to the left and to the right he sees for each metre of
    /// distance.
    struct Sight {
        Engine::Vector3 place;
        float left, right;

        static Sight Of(const Engine::Camera& camera);
    };

    /// Everything will stand below an object. Raises an Engine::FormatError when the model lacks a piece.
    SceneryBuilder(const LevelScenery& scenery, const Level& level, Engine::SceneObject& root);

    /// Builds one of the patches that are in sight, or would be after a move by the margin. Says whether one
    /// was missing.
    bool BuildNext(const Sight& sight, float margin);
    /// Takes away what would not even be in sight after a move by the margin. The surroundings of the start
    /// always stay, since everybody comes back there at once.
    void RemoveBeyond(const Sight& sight, float margin);
    /// What one sees when a race begins.
    Sight start() const;

private:
    struct Thing {
        const LevelScenery::Layer* layer;
        const Engine::Model::Part* piece;
        float x, depth, size, height, turn;
    };
    /// Where a thing stands: x and depth. One that is solid shares it with nobody.
    struct Room {
        Engine::Vector2 from, to;
        bool isSolid;
    };
    struct EffectPlace {
        std::shared_ptr<Engine::Template> effect;
        float x, depth;
    };
    /// A tile, or all that stands beside a stretch of the track.
    struct Patch {
        float left, right;
        float depth;  ///< where it ends
        const Engine::Model::Part* tile = nullptr;
        std::vector<Thing> things;
        std::vector<EffectPlace> effects;
        Engine::Ref<Engine::SceneObject> object;  ///< none while it does not stand

        bool IsIn(const Sight& sight, float margin) const;
    };

    void Repaint(const LevelScenery::Paint& paint);
    const Engine::Model::Part& Piece(std::string_view name) const;
    float Draw(const Engine::Vector2& range) { return random.Float(range.x, range.y); }

    // Decide what will stand where.
    void AddTiles(const Engine::Model::Part& piece);
    void AddLayer(const LevelScenery::Layer& layer);
    /// Whether there is any left where a thing would stand.
    bool TakeRoom(const Thing& thing);
    void AddEffects(const LevelScenery::Effect& effect);
    /// For something that reaches so far to both sides of its place.
    Patch& PatchAt(float x, float depth, float radius);

    // Build it.
    void Build(const Patch& patch) const;
    void BuildTile(const Engine::Model::Part& piece, float x, Engine::SceneObject& parent) const;
    /// Shows what is made of ground, and what throws its shadow.
    void ShowLand(const Engine::Model::Part& piece, Engine::MeshData land, Engine::MeshData shadow,
                  Engine::SceneObject& parent) const;
    void PaintTrack(Engine::MeshData& track) const;
    void DeepenCut(Engine::MeshData& track, const Engine::MeshData& tile) const;
    void BuildThing(const Thing& thing, Batcher& batcher, Engine::SceneObject& parent) const;
    bool IsNearSign(float x, float depth) const;
    void BuildSigns() const;
    void BuildGates() const;
    void BuildLines() const;

    const LevelScenery& scenery;
    LevelScenery::Look shown;                 ///< what is there always and in this variation
    std::vector<Engine::Model::Part> pieces;  ///< of the model, in the variation's colours
    const Level& level;
    Engine::SceneObject& root;
    Landscape landscape;
    Engine::Vector3 sunlight{0, -1, 0};  ///< where it goes
    Engine::Random random;
    const float end;          ///< x at which the track is no longer seen
    const float bottom;       ///< height below all that anybody sees
    const bool hasDetails;    ///< grass and pebbles, too
    std::vector<Room> rooms;  ///< that are taken
    std::deque<Patch> patches;
    std::map<std::pair<int, int>, Patch*> stretches;  ///< by how deep they are, and where they lie
};
