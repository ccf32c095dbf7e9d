#pragma once

#include <string>
#include <vector>

namespace Engine {

/// What the speakers play, see AudioOutput::Record.
struct SoundRecording {
    static constexpr int rate = 48000;  ///< samples in a second, of each channel
    static constexpr int channels = 2;

    std::vector<float> samples;  ///< left and right in turn; beyond -1 and 1 the speakers could not follow

    /// The content of a WAV file.
    std::string ToWav() const;
};

}  // namespace Engine
