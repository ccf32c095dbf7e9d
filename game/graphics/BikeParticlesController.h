#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

class Level;
class TrackParticles;

/// Holds the emitters of a bike's TrackParticles where its wheels touch the ground, and tells them what the
/// wheels do. Does nothing in a scene without a level.
class BikeParticlesController : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> frontWheelParticles;
    Engine::Ref<Engine::SceneObject> rearWheelParticles;
    Engine::Ref<Engine::SceneObject> rearWheelBurnoutParticles;
    Engine::Ref<Engine::SceneObject> exhaustParticles;
    float burnoutParticlesDiffAngle = 30;  ///< degrees from the rear wheel's contact back to the spray
    Engine::Ref<TrackParticles> bikeParticles;

    // What the bike does, set in every fixed step. Places and angles are those of the world.
    Engine::Vector2 frontWheelHubPosition{0};
    Engine::Vector2 rearWheelHubPosition{0};
    bool hasFrontWheelContact = false;
    bool hasRearWheelContact = false;
    float frontWheelContactAngle = -90;  ///< in degrees, from the hub to where the wheel touches the ground
    float rearWheelContactAngle = -90;
    Engine::Vector3 exhaustPosition{0};
    float speed = 0;  ///< as a share of 35 m/s
    bool isThrottling = false;

    /// The level must outlive it. A racer who plays back a recording holds his throttle while he waits, so
    /// he throws nothing until his gate is open. Others are not given here.
    void Init(const Level& newLevel, const Engine::SceneObject* newRecordedRacer);

    void OnFrame() override;

    ENGINE_DESCRIBE(BikeParticlesController, (Engine::Component), frontWheelParticles, rearWheelParticles,
                    rearWheelBurnoutParticles, exhaustParticles, burnoutParticlesDiffAngle, bikeParticles)

private:
    const Level* level = nullptr;
    Engine::Ref<const Engine::SceneObject> recordedRacer;
};
