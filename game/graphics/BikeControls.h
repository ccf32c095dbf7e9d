#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Quaternion.h"

/// Moves the parts of a bike that stands on display. Its object has the template "Player/BikeRig"; whoever
/// shows it sets the fields, or lets an animation do so.
class BikeControls : public Engine::Component {
public:
    float steering = 0;         ///< from -1 to 1
    float frontSuspension = 0;  ///< 0 when the springs are pulled apart, 1 when they are pressed together
    float rearSuspension = 0;
    float angularVelocityFrontWheel = 0;  ///< degrees per second, forwards
    float angularVelocityRearWheel = 0;

    void OnFirstFrame() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(BikeControls, (Engine::Component), steering, frontSuspension, rearSuspension,
                    angularVelocityFrontWheel, angularVelocityRearWheel)

private:
    /// A part, and where it stands when nothing is turned or pressed.
    struct Joint {
        Engine::Ref<Engine::SceneObject> part;
        Engine::Vector3 place{0};
    };
    Joint fork, forkLower, frontWheel, swingarm, rearWheel;
    float frontAngle = 0, rearAngle = 0;  ///< of the wheels
};
