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

/// Builds what one sees of a level, but only around the place from which one looks: neither the time that it
/// takes nor its memory grow with the length of a track. Whatever was taken away comes back as it was.
class SceneryBuilder {
public:
    /// Everything will stand below an object. Raises an Engine::FormatError when the model lacks a piece.
    SceneryBuilder(const LevelScenery& scenery, const Level& level, Engine::SceneObject& root);

    /// Builds one of the patches that a camera sees, or would see when it had moved by the margin. Says
    /// whether one was missing.
    bool BuildNext(const Engine::Vector3& camera, float margin);
    /// Takes away what a camera would not even see when it had moved by the margin. The surroundings of the
    /// start always stay, since everybody comes back there at once.
    void RemoveBeyond(const Engine::Vector3& camera, float margin);
    /// Where the camera usually stands when a race begins.
    Engine::Vector3 start() const;

private:
    struct Thing {
        const LevelScenery::Layer* layer;
        const Engine::Model::Part* piece;
        float x, depth, size, height, turn;
    };
    struct EffectPlace {
        std::shared_ptr<Engine::Template> effect;
        float x, depth;
    };
    /// A tile, or all that stands beside a stretch of the track.
    struct Patch {
        float left, right;
        float view;  ///< metres to either side from which the usual camera sees it
        const Engine::Model::Part* tile = nullptr;
        std::vector<Thing> things;
        std::vector<EffectPlace> effects;
        Engine::Ref<Engine::SceneObject> object;  ///< none while it does not stand

        bool IsSeenFrom(const Engine::Vector3& camera, float margin) const;
    };

    void Repaint(const LevelScenery::Paint& paint);
    const Engine::Model::Part& Piece(std::string_view name) const;
    float Draw(const Engine::Vector2& range) { return random.Float(range.x, range.y); }

    // Decide what will stand where.
    void AddTiles(const Engine::Model::Part& piece);
    void AddLayer(const LevelScenery::Layer& layer);
    void AddEffects(const LevelScenery::Effect& effect);
    Patch& PatchAt(float x, float view);

    // Build it.
    void Build(const Patch& patch) const;
    void BuildTile(const Engine::Model::Part& piece, float x, Engine::SceneObject& parent) const;
    /// Shows what is made of ground, and lets it throw its shadow by a few of its triangles.
    void ShowLand(const Engine::Model::Part& piece, Engine::MeshData land, Engine::SceneObject& parent,
                  bool castsShadow) const;
    void PaintTrack(Engine::MeshData& track) const;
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
    const float end;        ///< x at which the track is no longer seen
    const bool hasDetails;  ///< grass and pebbles, too
    std::deque<Patch> patches;
    std::map<std::pair<int, int>, Patch*> stretches;  ///< by how far they are seen, and where they lie
};
