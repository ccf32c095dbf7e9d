/*
 * Turns levels into bytes and back. Reading finds the byte order and the version, then the section
 * positions, and takes the track before the replays and the cache, which depend on it. A bad track
 * raises an error, while the replay section may break off and a cache that does not fit is
 * dropped. Writing reserves the positions and fills them in as the sections begin. Packed files
 * hold such a level as one record, with the replays behind it.
 */
#include "game/levels/LevelDataFormat.h"

#include "engine/core/Log.h"
#include "engine/data/PerEnumerator.h"
#include "engine/data/RecordCount.h"
#include "game/foundation/BigEndianBinaryReader.h"
#include "game/foundation/Packing.h"
#include "game/levels/TrackRules.h"
#include "game/simulation/Replay.h"

#include <algorithm>
#include <array>
#include <cmath>

using Engine::BinaryReader;
using Engine::BinaryWriter;
using Engine::FormatError;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr uint32_t magicNumber = 0x0A55FACE;

// The numbers are the places of the positions in the header, so changing the order makes existing
// files unreadable. TrackCacheSection also serves as the count of positions in files from before
// the cache.
enum Section { LevelSection, TrackSection, ReplaysSection, TrackCacheSection, SectionCount };

// Far beyond every track that anybody could ride.
constexpr float largestCoordinate = 1e6f;
constexpr float longestCourse = 1e6f;
constexpr uint32_t mostLaps = 99;
constexpr int32_t mostReplays = 100;

// Finds the byte order and checks the version. The reader then stands behind the version.
std::unique_ptr<BinaryReader> OpenReader(Engine::Stream& stream, int32_t& version) {
    try {
        std::unique_ptr<BinaryReader> reader = std::make_unique<BinaryReader>(stream);
        stream.Seek(0);
        // The first four bytes are tried in both byte orders; the one that yields the magic number
        // decides which reader serves the rest of the file.
        if (reader->ReadUInt32() != magicNumber) {
            reader = std::make_unique<BigEndianBinaryReader>(stream);
            stream.Seek(0);
            if (reader->ReadUInt32() != magicNumber) throw FormatError("File magic number doesn't match");
        }
        version = reader->ReadInt32();
        if (version < 0) throw FormatError("Trying to load incompatible version");
        return reader;
    } catch (const std::runtime_error& error) {
        throw FormatError("Not a valid level data format: " + std::string(error.what()));
    }
}

float ReadCoordinate(BinaryReader& reader) {
    const float value = reader.ReadFloat();
    // Written as a negation so that NaN, which compares false, is refused along with values beyond
    // the limit.
    if (!(std::abs(value) <= largestCoordinate)) throw FormatError("The track has an impossible coordinate");
    return value;
}

Vector3 ReadPoint(BinaryReader& reader) {
    const float x = ReadCoordinate(reader);
    return {x, ReadCoordinate(reader), 0};
}

void ReadTrack(BinaryReader& reader, TrackData& track) {
    const uint32_t laps = reader.ReadUInt32();
    if (laps < 1 || laps > mostLaps) throw FormatError("The track has an impossible number of laps");
    track.laps = static_cast<int>(laps);
    track.lapOffset = ReadCoordinate(reader);

    const int32_t count = reader.ReadInt32();
    if (count < 1) throw FormatError("Track has no length");
    // A point takes 28 bytes: three pairs of floats make 24, the material 4. The count is checked
    // before reserve takes memory for it.
    Engine::CheckRecordCount(reader.stream, count, 28, mostTrackPoints);
    track.points.clear();
    track.points.reserve(count);
    for (int32_t i = 0; i < count; ++i) {
        const auto point = std::make_shared<TrackPoint>();
        point->position = ReadPoint(reader);
        point->controlLocalLeft = ReadPoint(reader);
        point->controlLocalRight = ReadPoint(reader);
        const int32_t material = reader.ReadInt32();
        // As an unsigned number a negative material becomes huge, so one comparison refuses both
        // ends.
        if (static_cast<uint32_t>(material) >= Engine::PerEnumerator<TrackMaterial, int>().size())
            throw FormatError("The track has an unknown material");
        point->material = static_cast<TrackMaterial>(material);
        if (i > 0 && point->position.x < track.right())
            throw FormatError("The track's points are not in order");
        track.points.push_back(point);
    }
    if (track.totalTrackLength() > longestCourse) throw FormatError("The track is too long");
    // The offset was read before the points, but its limit is a share of the lap's length, which
    // is known only now.
    if (std::abs(track.lapOffset) > TrackData::maxLapOffset * track.lapLength())
        throw FormatError("The finish line lies too far from the end of the lap");
}

void ReadReplays(BinaryReader& reader, LevelData& level) {
    // Runs beyond the hundredth are not read, and a negative count reads none.
    const int32_t count = std::min(reader.Read7BitEncodedInt(), mostReplays);
    // Runs read before a broken one stay in the level. The reader may then stand anywhere, which
    // does not matter to the next section, since it seeks its own position.
    try {
        for (int32_t i = 0; i < count; ++i)
            level.replays.push_back(std::make_shared<Replay>(reader, level.startLinePosition()));
    } catch (const std::runtime_error& error) {
        // The server names no level. There anybody could fill the log.
        if (level.meta) Engine::Log::Warning(std::string("Failed to load replays: ") + error.what());
    }
}

void ReadTrackCache(BinaryReader& reader, TrackData& track) {
    const float step = reader.ReadFloat();
    const int32_t count = reader.ReadInt32();
    // A sample takes 8 bytes: the height of the track and that of the background, a float each.
    Engine::CheckRecordCount(reader.stream, count, 8);
    std::vector<float> heights(count), backgroundHeights(count);
    for (size_t i = 0; i < heights.size(); ++i) {
        heights[i] = ReadCoordinate(reader);
        backgroundHeights[i] = ReadCoordinate(reader);
    }

    // The samples also cover the extents, which the track gets only when its level is built.
    TrackData course(track);
    course.AddExtents();
    // The samples should number about the course's length divided by the step. A course of 300 m
    // at a step of 0.2 has 1500 steps: 1501 samples leave a surplus of 1 and pass, 1510 leave 10
    // and the cache is dropped.
    const float surplus = static_cast<float>(heights.size()) - course.totalTrackLength() / step;
    // The negated comparisons also refuse a step or a surplus that is NaN. Returning here leaves
    // the track's cache fields as they were.
    if (heights.empty() || !(step > 0) || !(std::abs(surplus) <= 2)) return;
    track.cachedHeightsStep = step;
    // Has to come before the vector is moved away below. The test for empty heights above makes
    // sure that there is a smallest element.
    track.lowestHeight = *std::min_element(backgroundHeights.begin(), backgroundHeights.end());
    track.cachedHeights = std::move(heights);
    track.cachedBackgroundHeights = std::move(backgroundHeights);
}

}  // namespace

LevelData LevelDataFormat::Read(std::shared_ptr<LevelMeta> meta, Engine::Stream& stream) {
    int32_t version = 0;
    const auto reader = OpenReader(stream, version);
    int64_t pointers[SectionCount] = {};
    // Files before ObsoleteVersion2 have three positions, not four. The entry of the cache then
    // stays 0, and readSection skips it.
    const int pointerCount = version >= ObsoleteVersion2 ? SectionCount : TrackCacheSection;
    for (int i = 0; i < pointerCount; ++i) pointers[i] = reader->ReadInt64();

    LevelData level(std::move(meta));
    const auto readSection = [&](Section section, auto read) {
        if (pointers[section] == 0) return;
        stream.Seek(pointers[section]);
        read();
    };
    readSection(LevelSection, [&] {
        // The first version has a string before the seed and another behind it; they are read just
        // to get past them.
        if (version == FirstVersion) reader->ReadString();
        level.seed = reader->ReadInt32();
        if (version == FirstVersion) reader->ReadString();
    });
    // The track goes first: the replays are given its start line, and the cache is compared with
    // its length.
    readSection(TrackSection, [&] { ReadTrack(*reader, level.trackData); });
    readSection(ReplaysSection, [&] { ReadReplays(*reader, level); });
    readSection(TrackCacheSection, [&] { ReadTrackCache(*reader, level.trackData); });
    return level;
}

LevelData LevelDataFormat::Read(std::shared_ptr<LevelMeta> meta, std::string bytes) {
    Engine::MemoryStream stream(std::move(bytes));
    return Read(std::move(meta), stream);
}

LevelData LevelDataFormat::ReadShipped(std::shared_ptr<LevelMeta> meta, std::string bytes) {
    if (!Utils::Packing::isPacked(bytes)) return Read(std::move(meta), std::move(bytes));
    Engine::MemoryStream stream(Utils::Packing::Unpack(bytes));
    BinaryReader reader(stream);
    LevelData level = Read(std::move(meta), reader.ReadString());
    // No count stands before these runs, so they go on until the bytes end. Unlike in ReadReplays,
    // an error in one of them is not caught here and fails the whole level.
    while (stream.remaining() > 0)
        level.replays.push_back(std::make_shared<Replay>(reader, level.startLinePosition()));
    return level;
}

void LevelDataFormat::Write(const LevelData& level, Engine::Stream& stream) {
    BinaryWriter writer(stream);
    writer.Write(magicNumber);
    writer.Write<int32_t>(LatestVersion);
    for (int i = 0; i < SectionCount; ++i) writer.Write<int64_t>(0);

    const auto beginSection = [&](Section section) {
        const int64_t position = stream.position();
        // Magic number and version take 8 bytes and each position 8 more: the track's lies at 16,
        // the cache's at 32, and the first section starts at 40. The second Seek returns to where
        // the section's content goes.
        stream.Seek(8 + 8 * section);
        writer.Write(position);
        stream.Seek(position);
    };
    beginSection(LevelSection);
    writer.Write(level.seed);

    const TrackData& track = level.trackData;
    beginSection(TrackSection);
    writer.Write<uint32_t>(track.laps);
    writer.Write(track.lapOffset);
    writer.Write<int32_t>(track.points.size());
    for (const auto& point : track.points) {
        for (const Vector3& vector : {point->position, point->controlLocalLeft, point->controlLocalRight})
            writer.Write(Vector2(vector));
        writer.Write<int32_t>(static_cast<int32_t>(point->material));
    }

    beginSection(ReplaysSection);
    writer.Write7BitEncodedInt(static_cast<int32_t>(level.replays.size()));
    for (const auto& replay : level.replays) replay->Serialize(writer);

    beginSection(TrackCacheSection);
    writer.Write(track.cachedHeightsStep);
    // Without a cache a count of 0 is written, at which ReadTrackCache leaves the track alone.
    const size_t samples = track.hasCache() ? track.cachedHeights.size() : 0;
    writer.Write<int32_t>(samples);
    for (size_t i = 0; i < samples; ++i)
        writer.Write(Vector2(track.cachedHeights[i], track.cachedBackgroundHeights[i]));
}

std::string LevelDataFormat::Write(const LevelData& level) {
    Engine::MemoryStream stream;
    Write(level, stream);
    return stream.content;
}

std::string LevelDataFormat::WriteShipped(const LevelData& level) {
    LevelData track = level;
    // The runs are taken out of the copy so that they are not written twice; they follow the
    // record one by one, as ReadShipped expects them.
    track.replays.clear();
    Engine::MemoryStream stream;
    BinaryWriter writer(stream);
    writer.Write(Write(track));
    for (const auto& replay : level.replays) replay->Serialize(writer);
    return Utils::Packing::Pack(stream.content);
}
