/*
 * Drives a set of particle systems from the ground, the wheels' contact, the speed and the
 * throttle. Init stores each system's own values, and every update multiplies these by factors
 * from curves, so that changes do not pile up from frame to frame. An update first sets colours
 * and ground values, then speeds and sizes, and then the rates, landings and exhaust. Emit stands
 * apart from this and throws single particles where a body hits the ground.
 */
#include "game/graphics/TrackParticles.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/PerEnumerator.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"

#include <algorithm>
#include <utility>

using namespace Engine;

ENGINE_TYPE(TrackParticles)

namespace {

float FactorAt(const Curve& curve, float value) {
    return curve.keys.empty() ? 1 : curve.Evaluate(value);
}

float MoistureOf(const TrackMaterialProportions& material) {
    return material.dirt01();
}

// Sand counts half, so a share of 1 reads the hardness curves at 0.5.
float HardnessOf(const TrackMaterialProportions& material) {
    return material.sand01() * 0.5f;
}

}  // namespace

float TrackParticles::ParticleSetting::GetEmissionRate(float trackMoisture, float trackHardness,
                                                       float bikeSpeed, bool isThrottling) const {
    // The factors are multiplied, so one curve at 0 silences the system whatever the others say;
    // 0.5, 1 and 0.8 give 0.4 of its own rate.
    if (playWhileThrottlingOnly && !isThrottling) return 0;
    return FactorAt(emissionByTrackMoisture, trackMoisture) *
           FactorAt(emissionByTrackHardness, trackHardness) * FactorAt(emissionByBikeSpeed, bikeSpeed);
}

// Call it once for each system: the rates are set to 0 here, and a second call would take those
// zeros for the system's own.
void TrackParticles::Init(const Level& newLevel) {
    level = &newLevel;
    for (ParticleSetting& setting : particles) {
        ParticleSystem& system = *setting.particleSystem;
        setting.defaultStartSize = system.sizeFactor;
        setting.defaultStartSpeedMultiplier = system.speedFactor;
        setting.defaultRateOverTime = std::exchange(system.rateOverTime, 0.0f);
        setting.defaultRateOverDistance = std::exchange(system.rateOverDistance, 0.0f);
    }
}

void TrackParticles::SetQuality(EffectQuality quality) {
    using enum EffectQuality;
    static constexpr PerEnumerator<EffectQuality, float> shares{
        {Off, 0.f}, {Low, 0.25f}, {Medium, 0.5f}, {High, 1.f}};
    // Scales the rates and the clouds of landings from the next update on; Emit does not use it.
    lodMultiplier = shares[quality];
}

void TrackParticles::UpdateParticles(const TrackMaterialProportions& frontMaterial,
                                     const TrackMaterialProportions& rearMaterial, bool hasFrontContact,
                                     bool hasRearContact, float speed, bool isThrottling) {
    // This must come first, because it stores the moisture and hardness that the sizes below and
    // the emission read.
    UpdateColor(frontMaterial, rearMaterial);
    for (ParticleSetting& setting : particles) {
        ParticleSystem& system = *setting.particleSystem;
        system.speedFactor = FactorAt(setting.speedByBikeSpeed, speed) * setting.defaultStartSpeedMultiplier;
        system.sizeFactor = FactorAt(setting.sizeByTrackMoisture, setting.moisture) *
                            FactorAt(setting.sizeByTrackHardness, setting.hardness) *
                            FactorAt(setting.sizeByBikeSpeed, speed) * setting.defaultStartSize;
    }
    UpdateEmission(hasFrontContact, hasRearContact, speed, isThrottling);

    constexpr float trailSpeed = 0.6f;
    // In the air a slow bike leaves the trail as it was. One that takes off at 0.7 and drops to
    // 0.5 in flight keeps its trail until a wheel touches the ground.
    if (speedTrail && (speed > trailSpeed || hasFrontContact || hasRearContact))
        speedTrail->isEmitting = speed > trailSpeed;
    // Stored after the emission, which compares it with the new speed to notice when the bike
    // starts or stops.
    previousSpeed = speed;
}

Colour TrackParticles::TintOf(const TrackMaterialProportions& material) const {
    const auto* effects = level->object().Find<LevelEffects>();
    if (!effects) return Colour::white;
    const auto& setting = effects->currentSetting();
    // In the air it is paler than on the ground; mud stays dark.
    constexpr Colour mudShade{0.42f, 0.38f, 0.42f, 1};
    constexpr float paleness = 0.45f;
    // The shares of the ground weigh the colours, alpha included, so ground with small shares
    // gives a fainter tint.
    const Colour dust = Lerp(setting.dirtParticleColor, Colour::white, paleness) * material.dirt01() +
                        Lerp(setting.sandParticleColor, Colour::white, paleness) * material.sand01() +
                        setting.dirtParticleColor * mudShade * material.mud01();
    const Colour light = setting.LightingRamp(level->GetSlope(object().transform.position().x));
    constexpr float haze = 0.2f;  // how much of the air is in it
    Colour shown = Lerp(dust * light, setting.trackFogColor(), haze);
    // Light and haze change the colour only; how opaque the dust is still follows from the ground.
    shown.a = dust.a;
    return shown;
}

void TrackParticles::UpdateColor(const TrackMaterialProportions& frontMaterial,
                                 const TrackMaterialProportions& rearMaterial) {
    const Colour front = TintOf(frontMaterial), rear = TintOf(rearMaterial);
    for (ParticleSetting& setting : particles) {
        // Exhaust is not made of the ground: its system keeps its own colours.
        if (setting.part == Part::Exhaust) continue;
        setting.moisture = MoistureOf(frontMaterial);
        setting.hardness = HardnessOf(frontMaterial);
        Colour tint = setting.part == Part::FrontWheel ? front : rear;
        // Works on a copy, so that one setting's alpha does not carry over to the next.
        tint.a *= FactorAt(setting.alphaByTrackHardness, setting.hardness);
        setting.particleSystem->colour = setting.colorMin * tint;
        setting.particleSystem->otherColour = setting.colorMax * tint;
    }
}

void TrackParticles::UpdateEmission(bool hasFrontContact, bool hasRearContact, float speed,
                                    bool isThrottling) {
    const auto seconds = static_cast<float>(Application::Current().clock.frameTime);
    // Counts from the moment the throttle opens and starts again after each release. It must be up
    // to date before ExhaustRate derives the boost from it.
    throttleTime = isThrottling ? throttleTime + seconds : 0;
    for (ParticleSetting& setting : particles) {
        float rate = setting.GetEmissionRate(setting.moisture, setting.hardness, speed, isThrottling);
        // A wheel's systems run only while that wheel touches the ground, and the burnout needs
        // the throttle as well. Ragdoll gets no rate here; its particles come from Emit.
        if (setting.part == Part::Exhaust)
            rate = ExhaustRate(*setting.particleSystem, rate, speed, isThrottling);
        else if (!(setting.part == Part::FrontWheel         ? hasFrontContact
                   : setting.part == Part::RearWheel        ? hasRearContact
                   : setting.part == Part::RearWheelBurnout ? hasRearContact && isThrottling
                                                            : false))
            rate = 0;
        setting.particleSystem->rateOverTime = rate * setting.defaultRateOverTime * lodMultiplier;
        setting.particleSystem->rateOverDistance = rate * setting.defaultRateOverDistance * lodMultiplier;
    }
    // Each wheel has its own time in the air, which Land both reads and updates.
    Land(Part::FrontWheel, frontAirTime, hasFrontContact, seconds);
    Land(Part::RearWheel, rearAirTime, hasRearContact, seconds);
}

// An engine that stands puffs evenly, and once more when it begins to move. Who opens the throttle sees it.
float TrackParticles::ExhaustRate(ParticleSystem& system, float rate, float speed, bool isThrottling) const {
    constexpr float slow = 0.1f;
    // Acts only when the speed passes the threshold: from 0.05 to 0.15 the first burst gets one
    // cycle, and back again it gets none.
    if ((speed >= slow && previousSpeed < slow) || (speed <= slow && previousSpeed > slow))
        if (!system.bursts.empty()) system.bursts.front().cycles = speed > slow ? 1 : 0;
    constexpr float boostTime = 0.3f;  // seconds
    // The boost fades in a straight line: 0.1 seconds after the throttle opens it is about 0.67,
    // and from 0.3 seconds on it is 0.
    const float boost = isThrottling ? std::clamp((boostTime - throttleTime) / boostTime, 0.0f, 1.0f) : 0;
    // Base rate and boost together never exceed the system's own rate.
    return std::clamp(rate + boost, 0.0f, 1.0f);
}

// A wheel that comes down after a flight throws up a cloud, a larger one after a longer flight.
void TrackParticles::Land(Part part, float& airTime, bool hasContact, float seconds) {
    constexpr float hop = 0.25f, perSecond = 12, most = 14;  // shorter flights are just bumps
    if (hasContact && airTime > hop)
        for (const ParticleSetting& setting : particles)
            if (setting.part == part) {
                // Half a second of flight gives 6 particles at full quality and 3 at medium. The
                // limit of 14 is reached after about 1.17 seconds. The cast below drops fractions,
                // so a flight of 0.3 seconds at low quality, with 0.9, throws none.
                const float count = std::min(perSecond * airTime, most) * lodMultiplier;
                ParticleSystem& system = *setting.particleSystem;
                system.Emit(static_cast<int>(count), system.object().transform.position());
            }
    // Reset only after the check above, which still needs the length of the flight on the frame of
    // the landing.
    airTime = hasContact ? 0 : airTime + seconds;
}

void TrackParticles::Emit(const Vector3& position, float speed) {
    constexpr float least = 0.05f;
    const TrackMaterialProportions material = level->GetTrackMaterialProportions(position.x);
    for (ParticleSetting& setting : particles) {
        // The throttle counts as closed, so systems that play only while throttling give 0 and are
        // skipped.
        if (setting.GetEmissionRate(MoistureOf(material), HardnessOf(material), speed, false) <= least)
            continue;
        setting.moisture = MoistureOf(material);
        setting.hardness = HardnessOf(material);
        // Speed is the only factor set here; colour and size stay as they were last set.
        setting.particleSystem->speedFactor =
            FactorAt(setting.speedByBikeSpeed, speed) * setting.defaultStartSpeedMultiplier;
        setting.particleSystem->Emit(1, position);
    }
}
