#pragma once

#include "engine/data/Describe.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/TrailRenderer.h"
#include "game/simulation/TrackMaterialProportions.h"

#include <vector>

class Level;

/// Dust and dirt of the ground that wheels, the exhaust and tumbling bodies throw up. Curves say how much,
/// how large and how fast, by what lies on the track: moist is dirt, hard is sand, and mud is neither.
class TrackParticles : public Engine::Component {
public:
    enum class Part { FrontWheel, RearWheel, RearWheelBurnout, Ragdoll, Exhaust };
    BOOST_DESCRIBE_NESTED_ENUM(Part, FrontWheel, RearWheel, RearWheelBurnout, Ragdoll, Exhaust)

    enum class EffectQuality { Off, Low, Medium, High };

    /// A particle system and what drives it. Curves give factors; one without keys always gives 1. Those by
    /// speed take a share of the fastest ride for a bike, and metres per second for bodies.
    struct ParticleSetting {
        Part part = Part::RearWheel;
        Engine::Ref<Engine::ParticleSystem> particleSystem;
        Engine::Colour colorMin = Engine::Colour::white;  ///< before the ground tints them
        Engine::Colour colorMax = Engine::Colour::white;
        Engine::Curve emissionByTrackMoisture, emissionByTrackHardness, emissionByBikeSpeed;
        Engine::Curve sizeByTrackMoisture, sizeByTrackHardness, sizeByBikeSpeed;
        Engine::Curve alphaByTrackHardness;
        Engine::Curve speedByBikeSpeed;
        bool playWhileThrottlingOnly = false;

        // The system's own values, and the ground that it was last driven with.
        float defaultRateOverTime = 0, defaultRateOverDistance = 0;
        float defaultStartSize = 1, defaultStartSpeedMultiplier = 1;
        float moisture = 0, hardness = 0;

        /// The share of the system's own rate.
        float GetEmissionRate(float trackMoisture, float trackHardness, float bikeSpeed,
                              bool isThrottling) const;

        ENGINE_DESCRIBE(ParticleSetting, (), part, particleSystem, colorMin, colorMax,
                        emissionByTrackMoisture, emissionByTrackHardness, emissionByBikeSpeed,
                        sizeByTrackMoisture, sizeByTrackHardness, sizeByBikeSpeed, alphaByTrackHardness,
                        speedByBikeSpeed, playWhileThrottlingOnly)
    };

    std::vector<ParticleSetting> particles;
    Engine::Ref<Engine::TrailRenderer> speedTrail;  ///< behind a fast bike; may be none

    /// The level must outlive it. Nothing is thrown before the first update.
    void Init(const Level& newLevel);

    /// Once in every frame of a bike: what lies under its wheels, whether they touch it, its speed as a share
    /// of the fastest ride, and whether the rider is on the throttle.
    void UpdateParticles(const TrackMaterialProportions& frontMaterial,
                         const TrackMaterialProportions& rearMaterial, bool hasFrontContact,
                         bool hasRearContact, float speed, bool isThrottling);
    void UpdateColor(const TrackMaterialProportions& frontMaterial,
                     const TrackMaterialProportions& rearMaterial);
    /// A body hits the ground: one particle of each kind that a speed in m/s throws up there.
    void Emit(const Engine::Vector3& position, float speed);

    void SetQuality(EffectQuality quality);

    ENGINE_DESCRIBE(TrackParticles, (Engine::Component), particles, speedTrail)

private:
    Engine::Colour TintOf(const TrackMaterialProportions& material) const;
    void UpdateEmission(bool hasFrontContact, bool hasRearContact, float speed, bool isThrottling);
    float ExhaustRate(Engine::ParticleSystem& system, float rate, float speed, bool isThrottling) const;
    void Land(Part part, float& airTime, bool hasContact, float seconds);

    const Level* level = nullptr;
    float lodMultiplier = 1;  ///< for all rates
    float previousSpeed = 0;
    float throttleTime = 0;  ///< seconds on the throttle so far
    float frontAirTime = 0;  ///< seconds since the wheel left the ground
    float rearAirTime = 0;
};
