/*
 * Writes the recorded samples as a WAV file with 16 bits a sample, lowest byte first.
 */
#include "engine/sound/SoundRecording.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

std::string Engine::SoundRecording::ToWav() const {
    constexpr int bytesPerSample = 2;
    std::string file;
    const auto add = [&](uint32_t number, int bytes) {
        for (int i = 0; i < bytes; ++i) file += static_cast<char>(number >> (8 * i));
    };
    const auto size = static_cast<uint32_t>(samples.size() * bytesPerSample);
    file += "RIFF";
    // The 36 bytes are the header after this field: 4 for WAVE, 24 for the format and 8 for the
    // data's name and length.
    add(size + 36, 4);
    file += "WAVEfmt ";
    add(16, 4);  // the length of what follows up to "data"
    add(1, 2);   // plain samples
    add(channels, 2);
    add(rate, 4);
    add(rate * channels * bytesPerSample, 4);
    add(channels * bytesPerSample, 2);
    add(8 * bytesPerSample, 2);
    file += "data";
    add(size, 4);
    // Clamped, 1.5 becomes 32767 instead of wrapping into a negative number.
    for (const float sample : samples)
        add(static_cast<uint32_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)), bytesPerSample);
    return file;
}
