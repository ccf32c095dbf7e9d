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
    constexpr std::array names{"gate", "start", "idle", "load", "decelerate", "limiter", "ramp"};
    random = Application::Current().random;
    for (size_t i = 0; i < names.size(); ++i) {
        const std::string path = folder + "/" + names[i];
        Sound& sound = sounds[i];
        sound.clips = Resources::LoadAll<AudioClip>(path);
        if (sound.clips.empty()) sound.clips.push_back(Resources::Load<AudioClip>(path));
        sound.source = object().Add<AudioSource>();
        sound.source->fullVolumeDistance = Service<PlayerAudioSettings>().opponentFullVolumeDistance;
    }
    SoundOf(EngineState::Idle).source->isLooping = true;
}

void EngineAudio::Play(EngineState newState) {
    StopSound();
    state = newState;
    Sound& sound = SoundOf(state);
    const auto count = static_cast<int>(sound.clips.size());
    sound.last = (sound.last + static_cast<size_t>(random.Int(1, count))) % sound.clips.size();
    sound.source->clip = sound.clips[sound.last];
    Service<Audio>().PlayAudioSource(*sound.source);
}

void EngineAudio::StopSound() {
    if (state != EngineState::Void) SoundOf(state).source->Stop();
    state = EngineState::Void;
}

void EngineAudio::SetVolume(float volume) {
    for (Sound& sound : sounds) sound.source->volume = volume;
}

void EngineAudio::SetPitchDown() {
    loadPitch = Service<PlayerAudioSettings>().enginePitchDownFactor;
}

EngineAudio::EngineState EngineAudio::NextState() const {
    switch (state) {
        case EngineState::Load:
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
    const float recovery = (1 - settings.enginePitchDownFactor) / settings.enginePitchRecoverTime;
    loadPitch = std::min(loadPitch + recovery * time, 1.0f);
    SoundOf(EngineState::Load).source->pitch = loadPitch * speedPitch;
    if (state == EngineState::Void || isPlaying()) return;
    const EngineState next = NextState();
    if (next == EngineState::Void)
        StopSound();
    else
        Play(next);
}
