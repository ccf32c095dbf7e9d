#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Quaternion.h"

class Level;

/// What lies behind the gallery: the camera goes to and fro around a bike whose rider breathes and looks
/// around. Escape ends the program.
class Quarry : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> camera, rider;
    Engine::Ref<Level> level;
    Engine::Vector3 middle{0};  ///< what the camera looks at

    void OnFirstFrame() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(Quarry, (Engine::Component), camera, rider, level, middle)

private:
    void BuildLevel();
    void PlaceCamera();
    void MoveRider();

    Engine::Ref<Engine::SceneObject> chest, head;
    Engine::Quaternion chestAtRest, headAtRest;  ///< in the world
};
