#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioStream.h"

namespace Engine {

/// Plays a clip. It goes on in time whether or not anybody hears it, also while the game stands still: after
/// the length of its clip a source no longer plays. The fields may change while it does.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    std::shared_ptr<AudioStream> stream;  ///< in place of a clip; plays until it is stopped
    float volume = 1;                     ///< 0 to 1
    float pitch = 1;                      ///< 2 is an octave higher and twice as fast
    bool isLooping = false;               ///< plays on until it is stopped
    /// From how many metres on the sound grows fainter with the distance between its object and the listener;
    /// 0 for one that sounds the same everywhere.
    float fullVolumeDistance = 0;

    /// Plays the clip from its beginning, some seconds from now.
    void Play(double delay = 0);
    void Stop();
    bool isPlaying() const;

    void OnHide() override { Stop(); }

    ENGINE_DESCRIBE(AudioSource, (Component), clip, volume, pitch, isLooping, fullVolumeDistance, Stop)

private:
    friend class AudioOutput;

    /// One run through the clip.
    struct Voice;
    std::shared_ptr<Voice> voice;
};

}  // namespace Engine
