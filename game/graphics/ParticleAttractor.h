#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/ParticleSystem.h"

/// Pulls particles into a target, each after a moment of its own and then ever faster.
class ParticleAttractor : public Engine::Component {
public:
    Engine::Ref<Engine::ParticleSystem> particleSystem;
    Engine::Ref<Engine::SceneObject> target;
    float scale = 0.5f;
    float power = 4;
    float timeScale = 0.75f;
    float timeOffsetInterval = 0.5f;         ///< seconds: the last one starts so much later than the first
    Engine::Event<> onParticleConsumed;      ///< some have arrived since the frame before
    Engine::Event<> onAllParticlesConsumed;  ///< in place of that when none is left

    void OnLateFrame() override;

    ENGINE_DESCRIBE(ParticleAttractor, (Engine::Component), particleSystem, target, scale, power, timeScale,
                    timeOffsetInterval, onParticleConsumed, onAllParticlesConsumed)

private:
    size_t previousParticleCount = 0;
};
