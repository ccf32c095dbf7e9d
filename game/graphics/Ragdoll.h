#pragma once

#include "engine/bodies/RigidBody.h"
#include "game/graphics/PlayerShadow.h"

class Level;
class TrackParticles;

/// Stands in for a bike or a rider during a crash: a copy whose parts are solid bodies. It takes over the
/// pose of the one that it replaces and tumbles on. What is drawn lies between the last two steps.
class Ragdoll : public Engine::Component {
public:
    Engine::Ref<PlayerShadow> shadow;
    Engine::Ref<TrackParticles> particles;  ///< thrown up where it hits the ground
    float minSpeedForParticles = 2;         ///< m/s

    /// The level must outlive it.
    void Init(const Level& newLevel);
    /// Looks like the one that it stands in for: shares the meshes and materials of the parts of same name.
    void SetEquipment(const Engine::SceneObject& graphics) const;
    /// Lifts it out of the track: the physics does not know every part that is seen.
    void RaiseAbove(const LevelData& level);

    /// Once in every fixed step, before anybody asks where it lies.
    void FixedTick();

    void OnCreate() override;
    void OnShow() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(Ragdoll, (Engine::Component), shadow, particles, minSpeedForParticles)

protected:
    /// One of its bodies has begun to touch something.
    virtual void OnTouch(const Engine::RigidBody::Touch& touch);

    /// Places an object, and all below it, as the one that it stands in for; parts are told by their names.
    static void CopyPose(Engine::SceneObject& joint, const Engine::SceneObject& graphicsJoint);

    std::vector<Engine::Ref<Engine::RigidBody>> bodies;

private:
    /// Where a body stands on its parent.
    struct Place {
        Engine::Vector3 position;
        Engine::Quaternion rotation;
    };
    std::vector<Place> TakePlaces() const;

    const Level* level = nullptr;
    std::vector<Place> previous, current;  ///< of each body after the last two steps
    bool isBetweenSteps = false;           ///< the bodies' objects are not where the bodies are
};
