#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/levels/LevelEnvironmentType.h"

class Level;

/// A generated level without racers: the camera travels along it with a bike that only rolls. Escape ends the
/// program.
class Track : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> camera, bike;
    LevelEnvironmentType environment = LevelEnvironmentType::Quarry;
    std::string variation;  ///< of its light
    int seed = 1;           ///< of the track and of what stands beside it
    float start = 96;       ///< where they begin, in metres on the course
    float speed = 8;        ///< m/s

    void OnFirstFrame() override;
    void OnFixedStep() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(Track, (Engine::Component), camera, bike, environment, variation, seed, start, speed)

private:
    void PlaceBike(float x);
    void TurnWheels(float way);
    void PlaceCamera(float x);

    Engine::Ref<Level> level;
};
