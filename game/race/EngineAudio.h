#pragma once

#include "engine/core/Random.h"
#include "engine/data/Describe.h"
#include "engine/data/PerEnumerator.h"
#include "engine/sound/AudioSource.h"

#include <string>
#include <vector>

/// The engine of a bike: short recordings that follow each other. Whoever rides it says what he does; how it
/// goes on from there, the engine knows.
class EngineAudio : public Engine::Component {
public:
    enum class EngineState {
        Void,        ///< silent
        RevStartup,  ///< a blip at the start gate
        Startup,     ///< kicked on
        Idle,
        Load,
        Decelerate,
        RevLimiter,
        RevRamp  ///< the wheel spins up in the air
    };

    std::string folder;    ///< of its recordings, in assets/sounds
    bool isLocal = true;   ///< else it is silent after it has slowed down
    float speedPitch = 1;  ///< how fast it turns under load for the speed of the bike

    EngineState engineState() const { return state; }
    bool isPlaying() const { return state != EngineState::Void && sounds[state].source->isPlaying(); }
    /// Begins something else, with another recording than the last time.
    void Play(EngineState newState);
    void StopSound();
    void SetVolume(float volume);
    /// Holds it back under load for a moment.
    void SetPitchDown();
    void SetPitchNormal() { loadPitch = 1; }

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(EngineAudio, (Engine::Component), folder)

private:
    /// What can be heard in a state.
    struct Sound {
        Engine::Ref<Engine::AudioSource> source;
        std::vector<std::shared_ptr<Engine::AudioClip>> clips;
        size_t last = 0;
    };
    EngineState NextState() const;

    Engine::PerEnumerator<EngineState, Sound> sounds;
    EngineState state = EngineState::Void;
    float loadPitch = 1;
    Engine::Random random;  ///< of its own: what is heard must not change what happens
};
