#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

/// A sound that is only made while it plays, such as that of a film.
class AudioStream {
public:
    static constexpr int rate = 48000;  ///< samples in a second, of each channel

    virtual ~AudioStream() = default;
    /// The samples that will be heard so many seconds from now, those of two channels in turn; empty when
    /// there are none yet.
    virtual std::vector<int16_t> Take(double secondsFromNow) = 0;
};

}  // namespace Engine
