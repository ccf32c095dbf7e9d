#include "game/race/EngineAudio.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(EngineAudio)

void EngineAudio::OnCreate() {
    random = Application::Current().random;
    for (const char* name : {"", "gate", "start", "idle", "load", "decelerate", "limiter", "ramp"}) {
        const std::string path = folder + "/" + name;
        Sound& sound = sounds.emplace_back();
        if (!*name) continue;
        sound.clips = Resources::LoadAll<AudioClip>(path);
        if (sound.clips.empty()) sound.clips.push_back(Resources::Load<AudioClip>(path));
    }
}

void EngineAudio::Play(State state) {
    Sound& sound = sounds.at(static_cast<size_t>(state));
    const auto count = static_cast<int>(sound.clips.size());
    sound.last = (sound.last + static_cast<size_t>(random.Int(1, count))) % sound.clips.size();
    currentState = state;
    source->clip = sound.clips[sound.last];
    source->isLooping = state == State::Idle;
    source->Play();
}

void EngineAudio::Stop() {
    currentState = State::Void;
    source->Stop();
}

EngineAudio::State EngineAudio::NextState() const {
    switch (currentState) {
        case State::Load:
            return State::Load;
        case State::RevRamp:
            return State::RevLimiter;
        case State::RevLimiter:
            return State::Decelerate;
        case State::Startup:
        case State::Decelerate:
            return idles ? State::Idle : State::Void;
        default:
            return State::Void;
    }
}

void EngineAudio::OnFrame() {
    const auto time = static_cast<float>(Application::Current().clock.frameTime);
    pitch = std::min(pitch + (1 - pitchDownFactor) / pitchRecoverTime * time, 1.0f);
    source->pitch = currentState == State::Load ? pitch : 1;
    if (currentState == State::Void || source->isPlaying()) return;
    const State next = NextState();
    if (next == State::Void)
        Stop();
    else
        Play(next);
}
