#pragma once

#include "engine/core/Component.h"
#include "engine/core/Random.h"
#include "engine/data/Describe.h"
#include "engine/sound/AudioSource.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Plays sounds by name. A sound is a clip in the folder sounds/effects, or a folder there whose clips are
/// variations of it; each time another one plays. What stands in sounds/loops plays until it is stopped, and
/// only once at a time: playing it again gives the one that plays.
class AudioMixer : public Component {
public:
    struct Settings {
        float volume = 1;  ///< 0 to 1
        float pitch = 1;
        double delay = 0;                      ///< seconds
        std::optional<double> startTime = {};  ///< on Clock::unscaledTime, in place of a delay
        std::string_view variation = {};       ///< the name of a clip; any when empty
    };

    /// Gives the source that plays the sound, to change its volume or to stop it. It is gone when the sound
    /// has ended. None when there is no such sound, which is logged.
    Ref<AudioSource> Play(std::string_view name, const Settings& settings);
    Ref<AudioSource> Play(std::string_view name) { return Play(name, {}); }
    void StopAll();

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(AudioMixer, (Component), StopAll)

private:
    struct Sound {
        std::vector<std::shared_ptr<AudioClip>> variations;
        size_t last = 0;  ///< the variation that played last
        bool isLoop = false;
        Ref<AudioSource> loop;
    };

    Sound& FindSound(std::string_view name);

    std::map<std::string, Sound, std::less<>> sounds;
    std::vector<Ref<AudioSource>> playing;
    Random random;  ///< of its own: what is heard must not change what happens
};

}  // namespace Engine
