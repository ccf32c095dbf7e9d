#pragma once

#include "engine/core/Random.h"
#include "engine/data/Describe.h"
#include "engine/sound/AudioSource.h"

#include <string>
#include <vector>

/// The engine of a bike: short recordings that follow each other. Whoever rides it says what he does; how it
/// goes on from there, the engine knows.
class EngineAudio : public Engine::Component {
public:
    enum class State {
        Void,        ///< silent
        RevStartup,  ///< a blip at the start gate
        Startup,     ///< kicked on
        Idle,
        Load,
        Decelerate,
        RevLimiter,
        RevRamp  ///< the wheel spins up in the air
    };

    std::string folder;  ///< of its recordings, in assets/sounds
    Engine::Ref<Engine::AudioSource> source;
    bool idles = true;  ///< else it is silent after it has slowed down

    float pitchDownFactor = 0.8f;   ///< of the engine under load when SetPitchDown holds it back
    float pitchRecoverTime = 0.5f;  ///< seconds until it runs as before

    State state() const { return currentState; }
    /// Begins something else, with another recording than the last time.
    void Play(State state);
    void Stop();
    void SetPitchDown() { pitch = pitchDownFactor; }
    void SetPitchNormal() { pitch = 1; }

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(EngineAudio, (Engine::Component), folder, source, pitchDownFactor, pitchRecoverTime)

private:
    /// What can be heard in a state.
    struct Sound {
        std::vector<std::shared_ptr<Engine::AudioClip>> clips;
        size_t last = 0;
    };
    State NextState() const;

    std::vector<Sound> sounds;  ///< by state
    State currentState = State::Void;
    float pitch = 1;
    Engine::Random random;  ///< of its own: what is heard must not change what happens
};
