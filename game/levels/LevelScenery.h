#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Describe.h"
#include "engine/draw/Model.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SceneryBuilder;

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
        bool bends = false;               ///< follows the land all along, as cliffs and fences do
        float maxTiltDegrees = 45;        ///< where the land is steeper, what does not bend is left out
        ENGINE_DESCRIBE(Layer, (), pieces, distance, depth, size, height, turn, bends, maxTiltDegrees)
    };

    /// The same for something with a life of its own.
    struct Effect {
        std::string path;  ///< of its template
        Engine::Vector2 distance{100};
        Engine::Vector2 depth{0};
        ENGINE_DESCRIBE(Effect, (), path, distance, depth)
    };

    /// Other colours for a material of the model: what is dark or bright in it stays so.
    struct Paint {
        std::string material;
        Engine::Colour dark{0, 0, 0, 1};                 ///< what black becomes
        Engine::Colour bright{1, 1, 1, 1};               ///< and what white does
        float share = 1;                                 ///< of the old colours that give way
        std::optional<float> rough, gloss, glow, grain;  ///< as the material has them when not given
        ENGINE_DESCRIBE(Paint, (), material, dark, bright, share, rough, gloss, glow, grain)
    };

    /// What is there besides all else in some variations of the LevelEffects. Later looks paint over earlier
    /// ones.
    struct Look {
        std::vector<std::string> variations;  ///< "ash*" stands for all whose names begin so
        std::vector<std::string> tiles;
        std::vector<Layer> layers;
        std::vector<Effect> effects;
        std::vector<Paint> paints;
        ENGINE_DESCRIBE(Look, (), variations, tiles, layers, effects, paints)

        bool IsFor(std::string_view variation) const;
    };

    std::shared_ptr<Engine::Model> model;
    /// Pieces of ground that repeat along the track without gaps. The first one is the track itself.
    std::vector<std::string> tiles;
    std::vector<Layer> layers;
    std::vector<Effect> effects;
    std::vector<Look> looks;
    Engine::Vector3 sandTint{1};  ///< what sand and mud make of the colour of dirt: a factor for each channel
    Engine::Vector3 mudTint{1};

    LevelScenery();
    ~LevelScenery() override;

    /// Builds everything around the start anew for the variation that is shown, a little in every frame. A
    /// build that is still going on is given up and fails. Afterwards the scenery grows where the main camera
    /// goes.
    Engine::Promise<> Build();
    /// Takes everything away.
    void Clear();

    void OnLateFrame() override;

    ENGINE_DESCRIBE(LevelScenery, (Engine::Component), model, tiles, layers, effects, looks, sandTint,
                    mudTint)

private:
    Engine::Ref<Engine::SceneObject> root;  ///< holds what was built last
    std::unique_ptr<SceneryBuilder> builder;
};
