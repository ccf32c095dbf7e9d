#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// A recorded sound, an Ogg Vorbis file.
class AudioClip {
public:
    static constexpr std::string_view assetFiles = "sounds/*.ogg";
    /// Raises std::runtime_error when the file is no sound.
    static std::shared_ptr<AudioClip> LoadAsset(const std::string& file);

    std::string name;   ///< the file's, without folder and extension
    double length = 0;  ///< seconds
    int rate = 0;       ///< samples in a second, of each channel
    int channels = 0;   ///< 1 or 2

    /// All samples, those of the channels in turn. Takes up to some tenths of a second and may run on any
    /// thread.
    std::vector<int16_t> Decode() const;

private:
    std::string path;
};

}  // namespace Engine
