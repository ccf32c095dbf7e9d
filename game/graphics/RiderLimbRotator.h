#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// Lets a joint follow the twist of a limb: it always stands across the limb, whichever way that points.
class RiderLimbRotator : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject>
        target;  ///< what forward() points away from; none for the world's z axis
    Engine::Ref<Engine::SceneObject> parentLimb;
    Engine::Ref<Engine::SceneObject> rotator;  ///< the joint
    Engine::Vector3 right{1, 0, 0};            ///< in the world

    Engine::Vector3 forward() const;
    Engine::Vector3 up() const { return glm::cross(forward(), right); }

    void OnFrame() override;

    ENGINE_DESCRIBE(RiderLimbRotator, (Engine::Component), target, parentLimb, rotator, right)
};
