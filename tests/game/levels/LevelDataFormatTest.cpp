/*
 * Turns levels into bytes and back and checks both directions. Sample() goes through BytesOf() and
 * Read() for the round trip, while File and TrackFile() lay out old, byte-swapped and broken files
 * by hand. Hand-written headers carry the byte offsets of the sections, so a section that grows or
 * moves needs new offsets here too. Reading gets nullptr and a memory stream, so these tests run
 * without an application. The last test leaves the format aside and checks where the lap lines
 * lie.
 */
#include "engine/data/BinaryWriter.h"
#include "game/levels/LevelDataFormat.h"
#include "game/simulation/Replay.h"

#include <algorithm>
#include <functional>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// LevelData starts with two points, so the one at x = 120 becomes the third. Its second and third
// vectors are offsets from the position: the right handle lies at (120 + 2, 4 - 1, 0) = (122, 3,
// 0), which the round trip checks. The cache has to be built after the last change to the points,
// since one that does not fit them is dropped on reading.
LevelData Sample() {
    LevelData level;
    level.seed = 12;
    level.trackData.laps = 2;
    level.trackData.lapOffset = -7;
    level.trackData.points.push_back(
        std::make_shared<TrackPoint>(TrackPoint{{120, 4, 0}, {-3, 1, 0}, {2, -1, 0}, TrackMaterial::Mud}));
    level.trackData.AddExtents();
    level.trackData.BuildCache(1);
    // Finish times 0, 1 and 2 tell the replays apart, so a wrong one in the last place would show.
    for (int i = 0; i < 3; ++i) {
        const auto replay = std::make_shared<Replay>(0, Replay::Equipment());
        replay->Record({}, 0);
        replay->FinalizeReplay(static_cast<float>(i), false);
        level.replays.push_back(replay);
    }
    return level;
}

std::string BytesOf(const LevelData& level) {
    MemoryStream stream;
    LevelDataFormat::Write(level, stream);
    return stream.content;
}

LevelData Read(std::string bytes) {
    MemoryStream stream(std::move(bytes));
    return LevelDataFormat::Read(nullptr, stream);
}

// A file written by hand, with its integers turned round if asked to.
class File {
public:
    explicit File(bool isReversed = false) : writer(stream), isReversed(isReversed) {}

    // The type of the argument sets the width: 3 takes four bytes, int64_t{3} eight, so offsets
    // must be spelled as 64-bit values. Reversed on a little-endian machine, 0x0A55FACE lies as 0A
    // 55 FA CE instead of CE FA 55 0A. Numbers and texts are not turned round.
    template <class T>
    File& Integer(T value) {
        std::string bytes(reinterpret_cast<const char*>(&value), sizeof value);
        if (isReversed) std::reverse(bytes.begin(), bytes.end());
        writer.WriteBytes(bytes);
        return *this;
    }
    File& Number(float value) { return writer.Write(value), *this; }
    File& Text(const char* value) { return writer.Write(value), *this; }
    // A point is six floats, namely its place and the offsets of its left and right handles,
    // followed by the surface. There is no z among them.
    File& Point(float x, float y, int32_t material = 0) {
        Number(x).Number(y).Number(-1).Number(0).Number(1).Number(0);
        return Integer(material);
    }
    const std::string& bytes() const { return stream.content; }

private:
    // Must stand before writer, which is built on it: members are initialised in the order of
    // their declaration.
    MemoryStream stream;
    BinaryWriter writer;
    bool isReversed;
};

// The track section of a file that holds nothing else.
File TrackFile(uint32_t laps, float lapOffset, int32_t count) {
    File file;
    // Magic number, version and four offsets take 4 + 4 + 4 * 8 = 40 bytes, so the track section
    // begins at 40. An offset of 0 marks a section that is not there.
    file.Integer(0x0A55FACE)
        .Integer(3)
        .Integer(int64_t{0})
        .Integer(int64_t{40})
        .Integer(int64_t{0})
        .Integer(int64_t{0});
    file.Integer(laps).Number(lapOffset).Integer(count);
    return file;
}

}  // namespace

TEST(LevelDataFormatTest, ReadsBackWhatWasWritten) {
    const LevelData level = Sample();
    const std::string bytes = BytesOf(level);
    const LevelData read = Read(bytes);
    EXPECT_EQ(read.seed, 12);
    EXPECT_EQ(read.trackData.laps, 2);
    EXPECT_EQ(read.trackData.lapOffset, -7);
    ASSERT_EQ(read.trackData.points.size(), 3u);
    EXPECT_EQ(read.trackData.points[2]->controlRight(), Vector3(122, 3, 0));
    EXPECT_EQ(read.trackData.points[2]->material, TrackMaterial::Mud);
    // The level was written with extents, but they are not part of the file.
    EXPECT_EQ(read.trackData.startExtentLength(), 0);
    EXPECT_EQ(read.trackData.cachedHeights, level.trackData.cachedHeights);
    EXPECT_EQ(read.trackData.lowestHeight, level.trackData.lowestHeight);
    ASSERT_EQ(read.replays.size(), 3u);
    EXPECT_EQ(read.replays[2]->header.finishTime, 2);
    EXPECT_TRUE(BytesOf(read) == bytes);
}

TEST(LevelDataFormatTest, ReadsOldAndByteSwappedFiles) {
    for (const bool isReversed : {false, true}) {
        File file(isReversed);
        // Version 0 has three offsets instead of four, so its header ends at 4 + 4 + 3 * 8 = 32.
        // The first section takes 4 bytes for "old" with its length, 4 for the seed and 2 for "x",
        // which puts the track at 42.
        file.Integer(0x0A55FACE).Integer(0).Integer(int64_t{32}).Integer(int64_t{42}).Integer(int64_t{0});
        file.Text("old").Integer(77).Text("x");
        file.Integer(5).Number(-2.5f).Integer(2).Point(0, 1).Point(50, 2, 1);
        const LevelData level = Read(file.bytes());
        EXPECT_EQ(level.seed, 77);
        EXPECT_EQ(level.trackData.laps, 5);
        EXPECT_EQ(level.trackData.lapOffset, -2.5f);
        EXPECT_EQ(level.trackData.right(), 50);
        EXPECT_EQ(level.trackData.points[1]->material, TrackMaterial::Sand);
        EXPECT_FALSE(level.trackData.hasCache());
    }
    const LevelData empty =
        Read(File().Integer(0x0A55FACE).Integer(3).Text("").bytes() + std::string(40, '\0'));
    EXPECT_EQ(empty.seed, 4);
    EXPECT_EQ(empty.trackData.lapLength(), 100);
}

TEST(LevelDataFormatTest, KeepsTheReplaysBeforeABrokenOne) {
    std::string bytes = BytesOf(Sample());
    // Replays are stored as JSON, so the last match is the start of the third one. Without its
    // opening brace it can't be parsed, while the two before it and the track must survive.
    const size_t third = bytes.rfind("{\"magicNumber\"");
    bytes[third] = '?';
    const LevelData level = Read(bytes);
    EXPECT_EQ(level.replays.size(), 2u);
    EXPECT_TRUE(level.trackData.hasCache());
}

TEST(LevelDataFormatTest, DropsACacheOfAnotherTrack) {
    LevelData level = Sample();
    // The cache was built while this point stood at 120, so its heights no longer belong to the
    // points that are written.
    level.trackData.points.back()->position.x = 160;
    EXPECT_FALSE(Read(BytesOf(level)).trackData.hasCache());
}

TEST(LevelDataFormatTest, RefusesTracksThatNobodyCanRide) {
    // Most entries break a single rule of an otherwise rideable track of 50 m. With one lap and an
    // offset of -50 the finish would fall on the start, 50 - 50 = 0.
    const std::pair<const char*, File> files[] = {
        {"no points", TrackFile(1, -5, 0)},
        {"fewer points than none", TrackFile(1, -5, -3)},
        {"more points than bytes", TrackFile(1, -5, 500'000'000)},
        {"no laps", TrackFile(0, -5, 2).Point(0, 0).Point(50, 0)},
        {"too many laps", TrackFile(100, -5, 2).Point(0, 0).Point(50, 0)},
        {"offset is no number", TrackFile(1, NAN, 2).Point(0, 0).Point(50, 0)},
        {"finish beyond the next lap", TrackFile(1, 46, 2).Point(0, 0).Point(50, 0)},
        {"finish before the start", TrackFile(1, -50, 2).Point(0, 0).Point(50, 0)},
        {"infinite height", TrackFile(1, -5, 2).Point(0, INFINITY).Point(50, 0)},
        {"points out of order", TrackFile(1, -5, 3).Point(0, 0).Point(50, 0).Point(49, 0)},
        {"unknown surface", TrackFile(1, -5, 2).Point(0, 0).Point(50, 0, 4)},
        {"endless course", TrackFile(99, -5, 2).Point(0, 0).Point(20000, 0)},
        {"no magic number", File().Integer(1).Integer(1)},
        {"impossible version", File().Integer(0x0A55FACE).Integer(-1)},
        {"section before the file",
         File().Integer(0x0A55FACE).Integer(1).Integer(int64_t{-4}).Integer(0LL).Integer(0LL)},
    };
    // The type matters: a reader that reserved room for 500 million points and ran out of memory
    // would throw std::bad_alloc, which is no runtime_error.
    for (const auto& [what, file] : files) EXPECT_THROW(Read(file.bytes()), std::runtime_error) << what;
    // The longest case that must pass: 99 laps of 10 km, half the course refused above.
    EXPECT_NO_THROW(Read(TrackFile(99, -5, 2).Point(0, 0).Point(10000, 0).bytes()));
}

TEST(LevelDataTest, KnowsWhereItsLinesAre) {
    LevelData level;
    level.trackData.points.back()->position.x = 200;
    level.trackData.laps = 3;
    level.trackData.AddExtents();
    // The start lies at 100, behind the extent, and the default lap offset is -5. The finish is
    // 100 + 3 * 200 - 5 = 695, and the line that ends lap 1, counted from 0, is 100 + 2 * 200 - 5
    // = 495. Lap -1 has yet to reach the start line, which is not shifted by the offset.
    EXPECT_EQ(level.finishLineWorldPosition(), 695);
    EXPECT_EQ(level.GetNextLapLinePositionX(-1), 100);
    EXPECT_EQ(level.GetNextLapLinePositionX(1), 495);
    EXPECT_EQ(level.GetPreviousLapLinePositionX(1), 295);
}
