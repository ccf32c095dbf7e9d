/*
 * Exports a small sloped level to memory in two track formats, reads the bytes back through the
 * matching importer and compares laps, heights and other fields. Helpers wrap the exported bytes
 * in a signed header or reverse their byte order, so that one set of expectations covers several
 * forms of a file. Damaged, empty or wrongly named input has to end in a FormatError.
 */
#include "engine/data/BinaryWriter.h"
#include "game/levels/BrizlTrack.h"
#include "game/levels/TrkLoader.h"
#include "game/levels/VeskTrack.h"

#include <algorithm>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

LevelData Slope(float length, float height) {
    LevelData level;
    // Only the last point moves; the start of the track keeps its default place.
    level.trackData.points.back()->position = {length, height, 0};
    level.trackData.laps = 2;
    return level;
}

// Turns each number of 4 bytes round.
std::string Swapped(std::string bytes) {
    // A remainder of fewer than 4 bytes stays as it is: of 10 bytes, the last 2 are not touched.
    for (size_t i = 0; i + 4 <= bytes.size(); i += 4) std::reverse(bytes.begin() + i, bytes.begin() + i + 4);
    return bytes;
}

std::string Signed(const std::string& name, const std::string& bytes) {
    MemoryStream stream;
    BinaryWriter writer(stream);
    writer.Write(VeskTrack::securitySignedMagic);
    writer.Write(name);
    writer.WriteBytes(bytes);
    return stream.content;
}

template <class Export>
std::string BytesOf(Export exportLevel, const LevelData& level) {
    MemoryStream stream;
    exportLevel(stream, level);
    return stream.content;
}

VeskTrack::TrkTrack ReadTrk(std::string bytes) {
    MemoryStream stream(std::move(bytes));
    return VeskTrack::Import(stream);
}

BrizlTrack::TrackData ReadTrack(std::string bytes, const std::string& name = {}) {
    MemoryStream stream(std::move(bytes));
    return BrizlTrack::Import(stream, name);
}

}  // namespace

TEST(LegacyTracksTest, TrkFilesReadBack) {
    const LevelData level = Slope(18, 2);
    const std::string bytes = BytesOf(VeskTrack::Export, level);
    // ReadTrk passes no name, so the signed form has to load here whatever name it carries.
    for (const std::string& file : {bytes, Swapped(bytes), Signed("any.trk", bytes)}) {
        const VeskTrack::TrkTrack track = ReadTrk(file);
        EXPECT_EQ(track.laps, 2);
        ASSERT_EQ(track.heights.size(), 33u);
        EXPECT_EQ(track.heights[18], std::lround(level.trackData.GetElevation(10) * 140));
        EXPECT_EQ(track.features, std::vector<int32_t>(33, 0));
    }
    EXPECT_THROW(ReadTrk("\1" + bytes.substr(1)), FormatError);
    EXPECT_THROW(ReadTrk(BytesOf(VeskTrack::Export, Slope(0, 0))), FormatError);  // an empty one

    MemoryStream stream(Signed("mine.trk", bytes));
    const TrackData track = TrkLoader::Load(stream, "mine.trk");
    EXPECT_EQ(track.laps, 2);
    // 33 heights have 32 gaps between them, which gives 32 * 0.78 = 24.96.
    EXPECT_NEAR(track.lapLength(), 32 * 0.78f, 0.01f);
    EXPECT_NEAR(track.GetElevation(track.lapLength() / 2), 140 * 0.025f * 0.4333f, 0.05f);
    // The first load has moved the read position; without the rewind, the error could come from
    // that and not from the name.
    stream.Seek(0);
    EXPECT_THROW(TrkLoader::Load(stream, "yours.trk"), FormatError);
}

TEST(LegacyTracksTest, TrackFilesReadBack) {
    const std::string bytes = BytesOf(BrizlTrack::Export, Slope(18, 2));
    for (const std::string& file : {bytes, Signed("", bytes)}) {
        const BrizlTrack::TrackData track = ReadTrack(file);
        EXPECT_EQ(track.laps, 2);
        EXPECT_EQ(track.scale, Vector2(1, 0.025f));
        EXPECT_EQ(track.heights.size(), 90u);
        EXPECT_EQ(track.seed, 0);
        EXPECT_TRUE(track.items.empty());
    }
    EXPECT_THROW(ReadTrack(Signed("mine", bytes), "yours"), FormatError);

    // An item has exactly the size that it names.
    BrizlTrack::TrackData track;
    track.heights = {1, 2};
    track.seed = 5;
    // The second number is the size: "ab" is filled up with zeros to 4 bytes, "cd" is cut to 1.
    track.items = {{7, 4, "ab"}, {8, 1, "cd"}};
    MemoryStream stream;
    BrizlTrack::Write(stream, track);
    const BrizlTrack::TrackData read = ReadTrack(stream.content);
    ASSERT_EQ(read.items.size(), 2u);
    // The explicit length keeps the zeros, at which a plain literal would end.
    EXPECT_EQ(read.items[0].data, std::string("ab\0\0", 4));
    EXPECT_EQ(read.items[1].data, "c");
    EXPECT_EQ(read.seed, 5);
}

TEST(LegacyTracksTest, HeightsRoundHalvesToTheEvenNumber) {
    // 2.5 tells this apart from std::lround, which would give 3; -1.4 tells it apart from rounding
    // down, which would give -2.
    for (const auto& [height, exported] : {std::pair(2.5f, 2), {3.5f, 4}, {-1.4f, -1}}) {
        LevelData level = Slope(18, 0);
        // Dividing by 140 cancels the scale of the export, so the value to be rounded is the
        // height itself.
        for (const auto& point : level.trackData.points) point->position.y = height / 140;
        EXPECT_EQ(VeskTrack::SampleHeights(level.trackData, 1).front(), exported) << height;
    }
}
