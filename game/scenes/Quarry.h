#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Quaternion.h"

/// The first scene: a bike and its rider wait in an old quarry while the camera goes around them. Escape ends
/// the program.
class Quarry : public Engine::Component {
public:
    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(Quarry, (Engine::Component))

private:
    void AddSunlight();
    void PlaceCamera();
    void MoveRider();

    Engine::Ref<Engine::SceneObject> camera, chest, head;
    Engine::Quaternion chestAtRest, headAtRest;  ///< in the world
};
