#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Describe.h"
#include "engine/draw/Model.h"

#include <string>
#include <vector>

/// What one sees of the Level on the same object, but for light and air: puts the pieces of a model together
/// along any track. Which of them stand where follows from the level's seed alone.
///
/// Besides those named below the model has the pieces "Start", "Finish", "Barrier" and, for the start gates,
/// "Arm". Their origins lie on the ground in the middle of the track.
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
    Engine::Vector3 sandTint{1};  ///< what sand and mud make of the colour of dirt: a factor for each channel
    Engine::Vector3 mudTint{1};

    /// Builds everything anew, a little in every frame. A build that is still going on is given up and fails.
    Engine::Promise<> Build();

    ENGINE_DESCRIBE(LevelScenery, (Engine::Component), model, tiles, layers, sandTint, mudTint)

private:
    Engine::Ref<Engine::SceneObject> root;  ///< holds what was built last
};
