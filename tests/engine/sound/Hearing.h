#pragma once

#include "engine/sound/SoundRecording.h"

/// What an ear would say of a part of a recording, from one second to another.
struct Hearing {
    const Engine::SoundRecording& recording;
    double from;
    double to;

    /// In LUFS, as broadcasters measure it (ITU-R BS.1770): -14 is a loud song.
    double loudness() const;
    float peak() const;
    /// How often in a second the sound repeats itself, between two frequencies.
    double Pitch(double lowest, double highest) const;

private:
    std::vector<float> Channel(size_t channel) const;
};
