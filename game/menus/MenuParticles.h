#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/ParticleSystem.h"

/// A single burst of particles that belongs to a moment of a screen.
class MenuParticles : public Engine::Component {
public:
    Engine::Ref<Engine::ParticleSystem> particles;

    void Init() { particles->object().SetActive(false); }
    void PlayParticles(const Engine::Vector3& position, int count);
    void StopParticles();

    ENGINE_DESCRIBE(MenuParticles, (Engine::Component), particles, Init, StopParticles)
};
