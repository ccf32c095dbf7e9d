#pragma once

#include "engine/bodies/RigidBody.h"

/// A body that follows a joint of a racer and notices when it touches a track structure, such as a gantry.
/// It stands on the layer Feeler, which meets nothing but obstacles.
class RiderCollision : public Engine::Component {
public:
    Engine::Ref<Engine::RigidBody> rigidBody;
    bool collisionCanExit = false;  ///< the end of a touch clears isCollided

    bool isCollided = false;  ///< it touches something, or has since this was cleared

    /// Follows the object above it from now on, and moves below the level's object.
    void Init(Engine::SceneObject& level);
    /// Jumps back onto its joint and forgets its touch.
    void OnRestart();
    /// Goes to its joint with the next step. The velocity is that of the part of the racer, in m/s.
    void UpdatePosition(const Engine::Vector2& velocity);

    void OnCreate() override;

    ENGINE_DESCRIBE(RiderCollision, (Engine::Component), rigidBody, collisionCanExit)

private:
    Engine::Ref<Engine::SceneObject> joint;
};
