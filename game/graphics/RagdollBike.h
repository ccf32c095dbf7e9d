#pragma once

#include "game/graphics/Ragdoll.h"

/// A bike that has lost its rider.
class RagdollBike : public Ragdoll {
public:
    bool hasContact = false;  ///< it has touched something other than a track structure since it was thrown

    /// Lies as the bike with this model stood.
    void CopyRig(const Engine::SceneObject& graphicsRoot) { CopyPose(object(), graphicsRoot); }
    /// Sends it off in one piece, with a random spin.
    void ThrowBike(const Engine::Vector3& bikeVelocity);

    ENGINE_DESCRIBE(RagdollBike, (Ragdoll))

protected:
    void OnTouch(const Engine::RigidBody::Touch& touch) override;

private:
    bool hasCrashed = false;  ///< it has been thrown; what it touched before does not count
};
