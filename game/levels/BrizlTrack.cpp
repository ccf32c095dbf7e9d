/*
 * Turns a level or a TrackData into bytes, and bytes back into a TrackData, not into a level. The
 * header holds the positions of two sections, heights and items, each led by its count, and
 * reading finds the sections through them. Import first settles the byte order and the place from
 * which positions count, since every later read depends on both. Files made by Export keep
 * TrackData's default scale and seed and have no items.
 */
#include "game/levels/BrizlTrack.h"

#include "engine/core/Log.h"
#include "engine/data/BinaryWriter.h"
#include "engine/data/RecordCount.h"
#include "game/foundation/BigEndianBinaryReader.h"
#include "game/levels/VeskTrack.h"

using Engine::BinaryReader;
using Engine::BinaryWriter;
using Engine::FormatError;

namespace {

constexpr uint32_t magicNumber = 0xBEEFCACE;

// Checks the start of the file and gives the reader for its byte order, standing behind the version. The
// positions in the header count from `base`, where the magic number stands.
std::unique_ptr<BinaryReader> Validate(Engine::Stream& stream, const std::string& expectedTrackFilename,
                                       int64_t& base, int32_t& version) {
    auto reader = std::make_unique<BinaryReader>(stream);
    uint32_t magic = reader->ReadUInt32();
    if (magic == static_cast<uint32_t>(VeskTrack::securitySignedMagic)) {
        if (reader->ReadString() != expectedTrackFilename) throw FormatError("Invalid track signing");
        // Positions in the header leave the signature out, so they count from just behind it;
        // without one, base keeps Import's 0.
        base = stream.position();
        magic = reader->ReadUInt32();
    }
    if (magic != magicNumber) {
        reader = std::make_unique<BigEndianBinaryReader>(stream);
        // The same four bytes are read again in the other byte order, so the stream must go back
        // first.
        stream.Seek(base);
        if (reader->ReadUInt32() != magicNumber) throw FormatError("File magic number doesn't match");
    }
    version = reader->ReadInt32();
    // Only the lower end is bounded: a version above 5 is read with the fields of 5.
    if (version < BrizlTrack::FirstVersion) throw FormatError("Trying to load incompatible version");
    return reader;
}

}  // namespace

void BrizlTrack::Export(Engine::Stream& stream, const LevelData& level) {
    TrackData track;
    track.heights = VeskTrack::SampleHeights(level.trackData, 0.2f);
    track.laps = level.trackData.laps;
    Write(stream, track);
}

void BrizlTrack::Write(Engine::Stream& stream, const TrackData& track) {
    BinaryWriter writer(stream);
    writer.Write(magicNumber);
    writer.Write<uint32_t>(CurrentVersion);
    writer.Write(track.laps);
    writer.Write(track.scale);
    // Covers all seven fields up to the seed: 4 + 4 + 4 + 8 + 8 + 8 + 4 bytes. A new field changes
    // it, and both positions with it. With 3 heights the items begin at 40 + 4 + 12 = 56.
    constexpr int64_t headerSize = 40;
    writer.Write(headerSize);
    writer.Write<int64_t>(headerSize + 4 + 4 * track.heights.size());
    writer.Write(track.seed);

    writer.Write<int32_t>(track.heights.size());
    for (const int32_t height : track.heights) writer.Write(height);
    writer.Write<int32_t>(track.items.size());
    for (const TrackData::Item& item : track.items) {
        if (item.data.size() != static_cast<size_t>(item.datasize))
            Engine::Log::Warning("data length and size mismatch");
        std::string data = item.data;
        // The bytes must match the size written before them, or the next item would be read from
        // the wrong place. A datasize of 6 with 4 bytes of data adds two zeros.
        data.resize(item.datasize);
        writer.Write(item.type);
        writer.Write(item.datasize);
        writer.WriteBytes(data);
    }
}

BrizlTrack::TrackData BrizlTrack::Import(Engine::Stream& stream, const std::string& expectedTrackFilename) {
    stream.Seek(0);
    int64_t base = 0;
    int32_t version = 0;
    std::unique_ptr<BinaryReader> reader;
    try {
        reader = Validate(stream, expectedTrackFilename, base, version);
    } catch (const std::runtime_error& error) {
        Engine::Log::Warning(error.what());
        throw FormatError("Not a valid .track format");
    }

    TrackData track;
    track.laps = static_cast<int32_t>(reader->ReadUInt32());
    track.scale = reader->ReadVector2();
    const int64_t heightsPointer = reader->ReadInt64();
    // Version 3 has no such field, so reading it would swallow bytes of what follows the header.
    // Zero stands for a missing section, which is skipped below.
    const int64_t itemsPointer = version >= ItemsFirstIntroduced ? reader->ReadInt64() : 0;
    if (version >= SeedFirstIntroduced) track.seed = reader->ReadInt32();
    const auto beginSection = [&](int64_t pointer) {
        if (pointer > stream.length()) throw Engine::EndOfStreamError();
        stream.Seek(base + pointer);
        return reader->ReadInt32();
    };

    if (heightsPointer != 0) {
        const int32_t count = beginSection(heightsPointer);
        if (count < 1) throw FormatError("Track has no length");
        Engine::CheckRecordCount(stream, count, 4);
        track.heights.resize(count);
        for (int32_t& height : track.heights) height = reader->ReadInt32();
    }
    if (itemsPointer != 0) {
        const int32_t count = beginSection(itemsPointer);
        for (int32_t i = 0; i < count; ++i) {
            // Braces evaluate from left to right, so the type is surely read before the size;
            // arguments in parentheses would not promise that.
            TrackData::Item item{reader->ReadInt32(), reader->ReadInt32(), {}};
            if (item.datasize < 0) throw FormatError("An item of the track has a negative size");
            if (item.datasize > stream.remaining()) throw Engine::EndOfStreamError();
            item.data = reader->ReadBytes(item.datasize);
            track.items.push_back(std::move(item));
        }
    }
    return track;
}
