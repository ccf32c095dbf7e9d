#pragma once

#include "engine/bodies/RigidBody.h"

/// Makes the figure on its object crash as soon as one of two wheels touches something solid.
class PlayerCrashDetection : public Engine::Component {
public:
    Engine::Ref<Engine::RigidBody> frontWheelDetector;
    Engine::Ref<Engine::RigidBody> rearWheelDetector;

    void OnCreate() override;

    ENGINE_DESCRIBE(PlayerCrashDetection, (Engine::Component), frontWheelDetector, rearWheelDetector)

private:
    void OnCollision(const Engine::RigidBody::Touch& touch);
};
