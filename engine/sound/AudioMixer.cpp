/*
 * Turns the name of a sound into a playing AudioSource on the mixer's own object. Play gets the
 * clips from FindSound, which loads them at the first request and keeps them in a map, picks one,
 * and adds a new source for that one run. OnFrame later removes the sources that have ended, so
 * StopAll only stops them and leaves the clearing up to it.
 */
#include "engine/sound/AudioMixer.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(AudioMixer)

void AudioMixer::OnCreate() {
    random = Application::Current().random;
}

AudioMixer::Sound& AudioMixer::FindSound(std::string_view name) {
    const auto found = sounds.find(name);
    if (found != sounds.end()) return found->second;

    // The entry is made before anything loads, so an unknown name keeps an empty one: the error is
    // logged once, and Play gives none each time.
    Sound& sound = sounds[std::string(name)];
    for (const bool isLoop : {false, true}) {
        const std::string path = (isLoop ? "loops/" : "effects/") + std::string(name);
        sound.isLoop = isLoop;
        sound.variations = Resources::LoadAll<AudioClip>(path);
        if (auto clip = Resources::Load<AudioClip>(path)) sound.variations.push_back(clip);
        if (!sound.variations.empty()) return sound;
    }
    Log::Error("There is no sound " + std::string(name));
    return sound;
}

Ref<AudioSource> AudioMixer::Play(std::string_view name, const Settings& settings) {
    Sound& sound = FindSound(name);
    if (sound.variations.empty()) return nullptr;
    if (sound.loop && sound.loop->isPlaying()) {
        sound.loop->volume = settings.volume;
        return sound.loop;
    }

    const auto count = static_cast<int>(sound.variations.size());
    const auto wanted = std::ranges::find(sound.variations, settings.variation, &AudioClip::name);
    // The step wraps around: of 3 clips after index 2, a step of 1 gives (2 + 1) % 3 = 0.
    if (wanted != sound.variations.end())
        sound.last = static_cast<size_t>(wanted - sound.variations.begin());
    else if (count > 1)
        sound.last = (sound.last + static_cast<size_t>(random.Int(1, count))) % sound.variations.size();

    AudioSource& source = object().Add<AudioSource>();
    source.clip = sound.variations[sound.last];
    source.volume = settings.volume;
    source.pitch = settings.pitch;
    source.isLooping = sound.isLoop;
    const double now = Application::Current().clock.unscaledTime;
    // A start time of 12.5 at 12.0 becomes a delay of 0.5; one that has passed begins at once.
    source.Play(settings.startTime ? std::max(*settings.startTime - now, 0.0) : settings.delay);
    playing.emplace_back(source);
    if (sound.isLoop) sound.loop = source;
    return source;
}

void AudioMixer::StopAll() {
    for (const auto& source : playing)
        if (source) source->Stop();
}

void AudioMixer::OnFrame() {
    std::erase_if(playing, [](const auto& source) {
        if (source && source->isPlaying()) return false;
        if (source) source->RemoveNow();
        return true;
    });
}

}  // namespace Engine
