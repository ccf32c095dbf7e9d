#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Describe.h"
#include "engine/draw/Model.h"

#include <string>
#include <vector>

namespace Engine {
class MeshRenderer;
class Random;
}  // namespace Engine

class Batcher;
class Landscape;
class Level;

/// What one sees of a level, but for light and air: puts the pieces of a model together along any track.
/// Which of them stand where follows from the level's seed alone.
///
/// The model also has the pieces "Start", "Finish", "Barrier" and, for the start gates, "Arm". Their origins
/// lie on the ground in the middle of the track.
class LevelScenery : public Engine::Component {
public:
    /// Things that stand on the ground here and there. Two numbers are the least and the most.
    struct Layer {
        std::vector<std::string> pieces;  ///< each time one of them is drawn
        Engine::Vector2 distance{10};     ///< metres from one to the next
        Engine::Vector2 depth{0};         ///< metres behind the middle of the track
        Engine::Vector2 size{1};          ///< factor
        Engine::Vector2 height{0};        ///< metres above the ground
        float turn = 0;                   ///< up to so many degrees to either side
        ENGINE_DESCRIBE(Layer, (), pieces, distance, depth, size, height, turn)
    };

    std::shared_ptr<Engine::Model> model;
    /// Pieces of ground that repeat along the track without gaps. The first one is the track itself.
    std::vector<std::string> tiles;
    std::vector<Layer> layers;
    Engine::Vector3 sandTint{1};  ///< what sand and mud make of the colour of dirt
    Engine::Vector3 mudTint{1};

    /// Builds everything anew, a little in every frame.
    Engine::Promise<> Build(Engine::Ref<Level> level);

    ENGINE_DESCRIBE(LevelScenery, (Engine::Component), model, tiles, layers, sandTint, mudTint)

private:
    const Engine::Model::Part& Piece(const std::string& name) const;
    void PlaceTile(const Engine::Model::Part& piece, const Landscape& landscape, float x) const;
    void PlaceLayer(const Layer& layer, const Landscape& landscape, float end, Engine::Random& random,
                    Batcher& batcher) const;
    Engine::MeshRenderer& Show(std::string_view name, std::shared_ptr<Engine::Mesh> mesh,
                               std::vector<std::shared_ptr<Engine::Material>> materials) const;
    void PlaceStructures() const;
    void Tint(Engine::MeshData& track) const;

    Engine::Ref<Level> level;
    Engine::Ref<Engine::SceneObject> root;  ///< holds all that was built
};
