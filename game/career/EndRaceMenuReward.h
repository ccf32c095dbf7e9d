#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Text.h"
#include "game/graphics/ParticleAttractor.h"

#include <optional>

/// An amount that the player has won. It can fly to its place as many small pictures.
class EndRaceMenuReward : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> particleRoot;
    Engine::Ref<Engine::ParticleSystem> particleSystem;
    Engine::Ref<ParticleAttractor> particleAttractor;  ///< call StopParticles when it has them all
    Engine::Ref<Engine::Text> amountLabel;

    /// Shows nothing for 0.
    void Init(int newAmount);
    int amount() const { return shownAmount; }

    /// Resolved when all have arrived.
    Engine::Promise<> PlayParticles(int particleAmount);
    void StopParticles();

    void OnCreate() override { StopParticles(); }

    ENGINE_DESCRIBE(EndRaceMenuReward, (Engine::Component), particleRoot, particleSystem, particleAttractor,
                    amountLabel, StopParticles)

private:
    int shownAmount = 0;
    std::optional<Engine::Deferred<>> whenArrived;
};
