#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "game/levels/PlainGround.h"
#include "game/physics/PhysicsSystem.h"

namespace VerletPhysics {
class CollisionHeightMap;
class ParticleWheel;
class Wheel;
}  // namespace VerletPhysics

class PlayerPhysics;

/// The physics without the game: a soft and a rigid wheel roll down a slope, through a valley and over a
/// step, and a bike rides behind them, all drawn as lines. The arrow keys drive: up for throttle, down for
/// the brake, left and right to lean. R starts anew, Escape ends.
class PhysicsSandbox : public Engine::Component {
public:
    PhysicsSandbox();
    ~PhysicsSandbox() override;

    Engine::Ref<Engine::SceneObject> camera;
    Engine::Ref<PlayerPhysics> bike;

    void OnFirstFrame() override;
    void OnFixedStep() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(PhysicsSandbox, (Engine::Component), camera, bike)

private:
    void StartAnew();
    void DrawGround(float left, float right) const;
    void DrawWheels() const;
    void DrawBike() const;

    PlainGround ground;
    std::unique_ptr<VerletPhysics::CollisionHeightMap> wheelGround;
    std::unique_ptr<VerletPhysics::PhysicsSystem> wheels;
    VerletPhysics::ParticleWheel* softWheel = nullptr;
    VerletPhysics::Wheel* rigidWheel = nullptr;
};
