/*
 * Repeats one routine from when the object is shown: wait a random time, play the particle
 * systems, then perhaps a sound. The random numbers are seeded from the object's x, so the same
 * place gives the same sequence.
 */
#include "game/levels/LevelRandomParticle.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/ParticleSystem.h"
#include "game/services/Audio.h"

using namespace Engine;

ENGINE_TYPE(LevelRandomParticle)

void LevelRandomParticle::OnShow() {
    // Two of them at different places play at different times.
    random = Random(static_cast<uint64_t>(std::abs(object().transform.position().x) * 1000));
    StartRoutine(PlayNowAndThen());
}

Routine LevelRandomParticle::PlayNowAndThen() {
    while (true) {
        co_await Seconds(random.Float(randomStartDelayTime.x, randomStartDelayTime.y));
        object().ForEach<ParticleSystem>([](ParticleSystem& particles) { particles.Play(); });
        // Without clips no audio source is added; the loop goes back to its wait.
        if (audioClips.empty()) continue;
        auto& source = object().FindOrAdd<AudioSource>();
        source.clip = audioClips[static_cast<size_t>(random.Int(0, static_cast<int>(audioClips.size())))];
        Service<Audio>().PlayAudioSource(source);
    }
}
