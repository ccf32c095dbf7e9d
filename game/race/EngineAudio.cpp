/*
 * Plays an engine as a chain of recordings, one state at a time. OnCreate prepares clips and a
 * source for each state but Void; Play switches to a state, and OnFrame goes on to what NextState
 * names once the current recording has run out. Apart from that chain, OnFrame lets the pitch
 * under load climb back after SetPitchDown.
 */
#include "game/race/EngineAudio.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/race/PlayerAudioSettings.h"
#include "game/services/Audio.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(EngineAudio)

void EngineAudio::OnCreate() {
    using enum EngineState;
    static constexpr PerEnumerator<EngineState, std::string_view> names{
        {Void, ""},     {RevStartup, "gate"},       {Startup, "start"},      {Idle, "idle"},
        {Load, "load"}, {Decelerate, "decelerate"}, {RevLimiter, "limiter"}, {RevRamp, "ramp"}};
    random = Application::Current().random;
    for (size_t i = 0; i < names.size(); ++i) {
        const auto each = static_cast<EngineState>(i);
        if (each == Void) continue;
        const std::string path = folder + "/" + std::string(names[each]);
        Sound& sound = sounds[each];
        sound.clips = Resources::LoadAll<AudioClip>(path);
        // Without a folder of variants there is a single recording of that name. Play needs at
        // least one clip, as it divides by their number.
        if (sound.clips.empty()) sound.clips.push_back(Resources::Load<AudioClip>(path));
        sound.source = object().Add<AudioSource>();
        sound.source->fullVolumeDistance = Service<PlayerAudioSettings>().opponentFullVolumeDistance;
    }
    sounds[Idle].source->isLooping = true;
}

// Not to be called with Void, which has neither clips nor a source; StopSound makes it silent.
void EngineAudio::Play(EngineState newState) {
    StopSound();
    state = newState;
    Sound& sound = sounds[state];
    const auto count = static_cast<int>(sound.clips.size());
    // Steps on from the last clip and wraps around: with three clips, the last being 2, a step of
    // 2 leads to (2 + 2) % 3 = 1.
    sound.last = (sound.last + static_cast<size_t>(random.Int(1, count))) % sound.clips.size();
    sound.source->clip = sound.clips[sound.last];
    Service<Audio>().PlayAudioSource(*sound.source);
}

void EngineAudio::StopSound() {
    if (state != EngineState::Void) sounds[state].source->Stop();
    state = EngineState::Void;
}

void EngineAudio::SetVolume(float volume) {
    for (Sound& sound : sounds)
        if (sound.source) sound.source->volume = volume;
}

void EngineAudio::SetPitchDown() {
    loadPitch = Service<PlayerAudioSettings>().enginePitchDownFactor;
}

EngineAudio::EngineState EngineAudio::NextState() const {
    switch (state) {
        case EngineState::Load:
            // Load follows itself, each time through Play and so with a newly picked clip, until
            // somebody calls for another state.
            return EngineState::Load;
        case EngineState::RevRamp:
            return EngineState::RevLimiter;
        case EngineState::RevLimiter:
            return isLocal ? EngineState::Decelerate : EngineState::Void;
        case EngineState::Startup:
        case EngineState::Decelerate:
            return isLocal ? EngineState::Idle : EngineState::Void;
        default:
            return EngineState::Void;
    }
}

void EngineAudio::OnFrame() {
    const auto& settings = Service<PlayerAudioSettings>();
    const auto time = static_cast<float>(Application::Current().clock.frameTime);
    // The way back takes the same time whatever the factor: from 0.8 in 2 seconds it is 0.1 a
    // second.
    const float recovery = (1 - settings.enginePitchDownFactor) / settings.enginePitchRecoverTime;
    loadPitch = std::min(loadPitch + recovery * time, 1.0f);
    // Set in every state, so that the pitch is right already when Load begins.
    sounds[EngineState::Load].source->pitch = loadPitch * speedPitch;
    if (state == EngineState::Void || isPlaying()) return;
    const EngineState next = NextState();
    if (next == EngineState::Void)
        StopSound();
    else
        Play(next);
}
