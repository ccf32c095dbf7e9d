/*
 * Reads and writes ".trk" files: an optional signature, a filler of 0, magic number, version, a
 * header with its size in front, a count, then that many heights and as many features. Validate
 * settles the byte order for Import, while Export writes without a signature the heights that
 * SampleHeights takes from the track.
 */
#include "game/levels/VeskTrack.h"

#include "engine/core/Log.h"
#include "engine/data/BinaryWriter.h"
#include "engine/data/RecordCount.h"
#include "engine/math/Scalar.h"
#include "game/foundation/BigEndianBinaryReader.h"

using Engine::BinaryReader;
using Engine::BinaryWriter;
using Engine::FormatError;

namespace {

constexpr int32_t expectedMagic = 0x00C0FFEE;
constexpr int32_t expectedVersion = 2;

// Checks what stands in front of the header and gives the reader for the file's byte order.
std::unique_ptr<BinaryReader> Validate(Engine::Stream& stream,
                                       const std::optional<std::string>& expectedFilename) {
    auto reader = std::make_unique<BinaryReader>(stream);
    int32_t filler = reader->ReadInt32();
    // The first number is either the mark of a signature, with a file name and then the filler
    // behind it, or the filler itself. A filler of 0 reads the same in both byte orders, so it can
    // be checked before the order is known.
    if (filler == VeskTrack::securitySignedMagic) {
        const std::string filename = reader->ReadString();
        if (expectedFilename && filename != *expectedFilename)
            throw FormatError("Invalid track file name " + filename);
        filler = reader->ReadInt32();
    }
    if (filler != 0) throw FormatError("Invalid track file filler " + std::to_string(filler));

    const int64_t start = stream.position();
    const int32_t magic = reader->ReadInt32();
    if (magic != expectedMagic) {
        // The magic number tells the byte order. When it does not match, the same four bytes are
        // read again the other way round, from the place kept in start.
        reader = std::make_unique<BigEndianBinaryReader>(stream);
        stream.Seek(start);
        if (reader->ReadInt32() != expectedMagic)
            throw FormatError("Invalid track file magic number " + std::to_string(magic));
    }
    const int32_t version = reader->ReadInt32();
    if (version != expectedVersion)
        throw FormatError("Invalid track file version " + std::to_string(version));
    return reader;
}

}  // namespace

std::vector<int32_t> VeskTrack::SampleHeights(const TrackData& track, float step) {
    std::vector<int32_t> heights;
    for (;;) {
        // Each x is worked out from the count, so rounding errors do not add up. The step must be
        // above 0, or x would never reach the end of the lap.
        const float x = track.startExtentLength() + step * static_cast<float>(heights.size());
        if (x >= track.lapLength()) return heights;
        // A height of 1.5 m becomes 210.
        heights.push_back(Engine::RoundToInt(track.GetElevation(x) * 140));
    }
}

void VeskTrack::Export(Engine::Stream& stream, const LevelData& level) {
    const std::vector<int32_t> heights = SampleHeights(level.trackData, 1 / 1.8f);
    const auto count = static_cast<int32_t>(heights.size());
    BinaryWriter writer(stream);
    // The 4 is the size of the header in bytes: it holds nothing but the laps.
    for (const int32_t value : {0, expectedMagic, expectedVersion, 4, level.trackData.laps, count})
        writer.Write(value);
    for (const int32_t height : heights) writer.Write(height);
    for (int32_t i = 0; i < count; ++i) writer.Write<int32_t>(0);
}

VeskTrack::TrkTrack VeskTrack::Import(Engine::Stream& stream,
                                      const std::optional<std::string>& expectedFilename) {
    const auto reader = Validate(stream, expectedFilename);
    TrkTrack track;
    const int32_t headerSize = reader->ReadInt32();
    if (headerSize == 4) {
        track.laps = reader->ReadInt32();
    } else {
        Engine::Log::Error("TrkFormat_v2: Header size doesn't match, new format or invalid file");
        // An unknown header is skipped by its own size, and laps stays 0.
        stream.Seek(stream.position() + headerSize);
    }
    const int32_t count = reader->ReadInt32();
    if (count < 1) throw FormatError("Track has no length");
    // The count comes from the file, so it is checked before the lists grow to it. Each record
    // takes 8 bytes: 4 for its height and 4 for its feature.
    Engine::CheckRecordCount(stream, count, 8);
    track.heights.resize(count);
    track.features.resize(count);
    for (int32_t& height : track.heights) height = reader->ReadInt32();
    for (int32_t& feature : track.features) feature = reader->ReadInt32();
    return track;
}
