/*
 * Reads Ogg Vorbis files with libvorbisfile. LoadAsset opens a file only to note its format and
 * length; Decode opens it again by the kept path and returns all samples. A clip therefore holds
 * no sound data, and the file must still be there when it is decoded.
 */
#include "engine/sound/AudioClip.h"

#include <filesystem>
#include <stdexcept>

#include <vorbis/vorbisfile.h>

namespace Engine {
namespace {

class VorbisFile {
public:
    explicit VorbisFile(const std::string& path) {
        if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error("Not a sound file: " + path);
    }
    ~VorbisFile() { ov_clear(&file); }
    VorbisFile(const VorbisFile&) = delete;

    OggVorbis_File file;
};

}  // namespace

std::shared_ptr<AudioClip> AudioClip::LoadAsset(const std::string& file) {
    VorbisFile vorbis(file);
    const vorbis_info& info = *ov_info(&vorbis.file, -1);
    if (info.channels > 2) throw std::runtime_error("A sound has more than two channels: " + file);
    auto clip = std::make_shared<AudioClip>();
    clip->path = file;
    clip->name = std::filesystem::path(file).stem().string();
    clip->rate = static_cast<int>(info.rate);
    clip->channels = info.channels;
    clip->length = ov_time_total(&vorbis.file, -1);
    return clip;
}

std::vector<int16_t> AudioClip::Decode() const {
    VorbisFile vorbis(path);
    // ov_pcm_total counts for one channel: 44100 in stereo make 88200 values.
    const auto total = static_cast<size_t>(ov_pcm_total(&vorbis.file, -1)) * static_cast<size_t>(channels);
    std::vector<int16_t> samples(total);
    size_t done = 0;
    while (done < total) {
        int part = 0;
        // ov_read may give less than asked for, hence the loop. It writes signed 16-bit
        // little-endian samples. 0 means the end, which here comes too early.
        const long bytes =
            ov_read(&vorbis.file, reinterpret_cast<char*>(samples.data() + done),
                    static_cast<int>((total - done) * sizeof(int16_t)), 0, sizeof(int16_t), 1, &part);
        if (bytes <= 0) throw std::runtime_error("A sound file is damaged: " + path);
        done += static_cast<size_t>(bytes) / sizeof(int16_t);
    }
    return samples;
}

}  // namespace Engine
