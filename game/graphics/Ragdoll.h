#pragma once

#include "engine/bodies/RigidBody.h"

struct LevelData;

/// Stands in for a bike or a rider during a crash: a copy whose parts are solid bodies. It takes over the
/// pose of the one that it replaces and tumbles on.
class Ragdoll : public Engine::Component {
public:
    /// Looks like the one that it stands in for: shares the meshes and materials of the parts of same name.
    void SetEquipment(const Engine::SceneObject& graphics) const;
    /// Lifts it out of the track: the physics does not know every part that is seen.
    void RaiseAbove(const LevelData& level);

    void OnCreate() override;

    ENGINE_DESCRIBE(Ragdoll, (Engine::Component))

protected:
    /// Places an object, and all below it, as the one that it stands in for; parts are told by their names.
    static void CopyPose(Engine::SceneObject& joint, const Engine::SceneObject& graphicsJoint);

    std::vector<Engine::Ref<Engine::RigidBody>> bodies;
};
