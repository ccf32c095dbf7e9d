#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundRecording.h"

#include <memory>
#include <vector>

namespace Engine {

/// What the player hears: all sources together, from the listener's place. A headless program has no sound
/// device, and needs none: the sources play on in time.
class AudioOutput : public Component {
public:
    AudioOutput();
    ~AudioOutput() override;

    Vector3 listenerPosition{0};

    /// Holds everything that sounds. Sources go on to read as playing and continue where they were.
    void SetPaused(bool isPaused);
    bool isPaused() const { return isPausedNow; }

    /// Makes the sources heard. Logs a warning when there is no sound device.
    void OpenDevice();

    /// From now on keeps what the speakers would play; they stay silent. The program needs no sound device
    /// for this.
    void Record();
    const SoundRecording& recording() const { return recorded; }

    void OnCreate() override;

private:
    friend class AudioSource;

    struct Device;

    void Update();

    std::vector<std::shared_ptr<AudioSource::Voice>> voices;
    SoundRecording recorded;
    std::unique_ptr<Device> device;
    double lastUpdate = 0;  ///< Clock::realTime
    bool isPausedNow = false;
};

}  // namespace Engine
