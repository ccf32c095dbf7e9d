#pragma once

#include "game/graphics/Ragdoll.h"

/// A rider who has lost his bike.
class RagdollRider : public Ragdoll {
public:
    Engine::Ref<Engine::SceneObject> pelvis;

    /// Lies as the rider with this pelvis sat.
    void CopyRig(const Engine::SceneObject& graphicsPelvis) { CopyPose(*pelvis, graphicsPelvis); }
    /// Sends him off, each limb a little differently.
    void ThrowRider(const Engine::Vector3& riderVelocity);

    Engine::Vector3 centerOfMass() const;

    ENGINE_DESCRIBE(RagdollRider, (Ragdoll), pelvis)
};
