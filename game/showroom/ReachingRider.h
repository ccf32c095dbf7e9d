#pragma once

#include "engine/data/Describe.h"
#include "engine/motion/AimSolver.h"
#include "engine/motion/BodySolver.h"

class RiderGraphics;

/// For the gallery: a rider on his bike reaches for a ball that flies beside him, and follows it with his
/// eyes.
class ReachingRider : public Engine::Component {
public:
    Engine::Ref<RiderGraphics> rider;
    Engine::Ref<Engine::SceneObject> head;
    Engine::Ref<Engine::SceneObject> bike;
    Engine::Ref<Engine::SceneObject> ball;

    void OnFirstFrame() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(ReachingRider, (Engine::Component), rider, head, bike, ball)

private:
    Engine::BodySolver body;
    Engine::AimSolver eyes;
    Engine::Vector3 pelvis{0};  ///< its place on its parent when nobody pulls at him
};
