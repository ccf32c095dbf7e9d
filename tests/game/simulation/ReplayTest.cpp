/*
 * Feeds made-up snapshots into replays and checks recording, restarting, playing, and what is read
 * back or refused. At moves the bike 10 m in each second, so a position tells its time: x = 5
 * belongs to 0.5 s. Recorded turns such snapshots into a whole run, and WithHeader makes bytes
 * that hold only a header, so that tests can put any frames behind it.
 */
#include "game/simulation/Replay.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

constexpr float step = 1.0f / 60;

PlayerSnapshot At(float time) {
    PlayerSnapshot snapshot;
    snapshot.timestamp = time;
    snapshot.bike.frame.position.x = 10 * time;
    snapshot.bike.rearWheel.position.x = 10 * time - 1;
    snapshot.bike.frontWheel.position.x = 10 * time + 1;
    snapshot.bike.rearWheel.angularVelocity = 5;
    return snapshot;
}

// A run whose frames lie at 0, 1/30, 2/30 ... seconds.
Replay Recorded(int frameCount) {
    Replay replay(100);
    // Steps are half as long as the gap between frames, so every second one is kept: for 10
    // frames, steps 0 to 18 are fed and the last frame lies at 18/60 = 0.3 s.
    for (int i = 0; i < 2 * frameCount - 1; ++i)
        replay.Record(At(static_cast<float>(i) * step), static_cast<float>(i));
    return replay;
}

std::string WithHeader(const std::string& header) {
    MemoryStream stream;
    BinaryWriter(stream).Write(header);
    return stream.content;
}

}  // namespace

TEST(ReplayTest, RecordsEveryThirtiethOfASecond) {
    // Once with exact times, once with times that add up the rounding errors of every step.
    for (const bool addsUp : {false, true}) {
        Replay replay(0);
        for (int i = 0; i < 3; ++i) replay.Record(At(0), 0);
        ASSERT_EQ(replay.frameCount(), 1);
        float time = 0;
        for (int i = 1; i <= 5 * 60 * 60; ++i) {
            time = addsUp ? time + step : static_cast<float>(i / 60.0);
            replay.Record(At(time), time);
        }
        // Five minutes of 30 frames a second, plus the one at 0, make 9001. The added-up time
        // drifts, so a few frames more or less are allowed, and a gap may be off by one step of
        // 0.0167 s.
        EXPECT_NEAR(replay.frameCount(), 5 * 1800 + 1, addsUp ? 5 : 0);
        for (int i = 1; i < replay.frameCount(); ++i) {
            const float gap = replay.snapshots[i].timestamp - replay.snapshots[i - 1].timestamp;
            ASSERT_NEAR(gap, 1.0f / 30, addsUp ? 0.0175f : 0.001f) << i;
        }
    }
}

TEST(ReplayTest, TheDistanceEndsAtTheFinish) {
    Replay replay(0);
    PlayerSnapshot snapshot = At(1);
    replay.Record(snapshot, 1);
    snapshot.bike.frame.position.x = 8;
    replay.Record(snapshot, 1);
    // Until the finish the farthest point counts, so going back to 8 leaves 10. Crossing the line
    // sets the distance to the place of the crossing, 8, and riding on to 50 no longer changes it.
    EXPECT_EQ(replay.header.distanceTraveled, 10);
    snapshot.hasCrossedFinishLine = true;
    replay.Record(snapshot, 1);
    snapshot.bike.frame.position.x = 50;
    replay.Record(snapshot, 1);
    EXPECT_EQ(replay.header.distanceTraveled, 8);
    EXPECT_TRUE(replay.header.didFinish);
}

TEST(ReplayTest, RestartsAtATime) {
    Replay replay = Recorded(90);
    replay.FinalizeReplay(3, true);
    EXPECT_TRUE(replay.snapshots.back().isCrashing);
    EXPECT_EQ(replay.snapshots.front().bike.rearWheel.angularVelocity, 0);

    replay.Restart(2);
    EXPECT_FALSE(replay.isFinalized);
    // Frame 60 lies at 2 s and one more is kept, so frames 0 to 61 remain, and length and distance
    // shrink to the last of them.
    EXPECT_EQ(replay.frameCount(), 62);
    EXPECT_FLOAT_EQ(replay.recordingLength(), 61 / 30.0f);
    EXPECT_FLOAT_EQ(replay.header.distanceTraveled, 610 / 30.0f);
    replay.Record(At(62 / 30.0f), 1);
    EXPECT_EQ(replay.frameCount(), 63);

    replay.Restart();
    replay.Record(At(0), 0);
    EXPECT_EQ(replay.frameCount(), 1);
}

TEST(ReplayTest, PlaysInBothDirections) {
    Replay replay = Recorded(31);
    EXPECT_EQ(replay.startPosition(), Vector3(100, 0, 0));
    EXPECT_EQ(replay.endPosition(), Vector3(110, 0, 0));
    for (const float time : {0.01f, 0.5f, 0.51f, 0.3f, 0.29f, 0.9f, 0.0f, 1.0f})
        EXPECT_NEAR(replay.Play(time).bike.frame.position.x, 10 * time, 1e-4) << time;
    for (const float time : {-5.0f, 7.0f}) {
        const PlayerSnapshot& end = time < 0 ? replay.snapshots.front() : replay.snapshots.back();
        EXPECT_EQ(replay.Play(time).timestamp, end.timestamp);
        EXPECT_EQ(&replay.Play(time), &end);
    }
    // 0.5 s is frame 15 itself: the frame before it is 14, while the frame after it is 15. Times
    // outside the run give its first or last frame.
    EXPECT_FLOAT_EQ(replay.GetSnapshotBefore(0.5f).timestamp, 14 / 30.0f);
    EXPECT_FLOAT_EQ(replay.GetSnapshotAfter(0.5f).timestamp, 0.5f);
    EXPECT_EQ(replay.GetSnapshotBefore(-1).timestamp, 0);
    EXPECT_EQ(replay.GetSnapshotAfter(99).timestamp, 1);
    EXPECT_EQ(Replay(0).Play(1).timestamp, 0);
}

TEST(ReplayTest, ReadsBackWhatWasWritten) {
    Replay replay = Recorded(10);
    replay.header.equipment.emplace().bike.bikePartsIds[BikePartType::Engine] = "v8";
    replay.FinalizeReplay(1.25f, false);
    const std::string bytes = replay.Serialize();
    const Replay read(bytes + std::string(100, '\0'), 7);  // uploads may end in unused bytes
    EXPECT_EQ(read.frameCount(), 10);
    EXPECT_EQ(read.header.finishTime, 1.25f);
    EXPECT_EQ(read.header.equipment->bike.bikePartsIds.at(BikePartType::Engine), "v8");
    EXPECT_TRUE(read.Serialize() == bytes);
    EXPECT_TRUE(read.isFinalized);
}

TEST(ReplayTest, RefusesForeignHeaders) {
    for (const char* header : {"no JSON", "{\"frameCount\":\"many\"}", "[]", "{\"magicNumber\":1}",
                               "{\"frameCount\":-1}", "{\"frameCount\":2000000000}"})
        EXPECT_THROW(Replay(WithHeader(header), 0), std::runtime_error) << header;
}

// Each would take thirty times as much room as its bytes.
TEST(ReplayTest, RefusesFramesThatHoldNothing) {
    std::string frames = WithHeader("{\"frameCount\":1000}");
    // The length is given since a bare literal would end at its first zero byte.
    for (int i = 0; i < 1000; ++i) frames += std::string("\5\0\0\0\0\0", 6);
    EXPECT_THROW(Replay(frames, 0), EndOfStreamError);
    // Nor do the bytes of the next runs of a level make up for them.
    EXPECT_THROW(Replay(frames + std::string(64'000, '\0'), 0), FormatError);
}

TEST(ReplayTest, RefusesWhatNobodyCanHaveRidden) {
    const auto read = [](auto change) {
        Replay run = Recorded(10);
        change(run.snapshots[5]);
        Replay(run.Serialize(), 0);
    };
    // An unchanged run must pass, or the refusals below would prove nothing.
    EXPECT_NO_THROW(read([](PlayerSnapshot&) {}));
    // Frame 4 lies at 4/30 s, so time would run backwards.
    EXPECT_THROW(read([](PlayerSnapshot& frame) { frame.timestamp = 0; }), FormatError);
    EXPECT_THROW(read([](PlayerSnapshot& frame) { frame.rider.position.x = 2e6f; }), FormatError);
    // Here all parts move together, so it is the far place that is refused and not the distance
    // between rider and bike.
    EXPECT_THROW(read([](PlayerSnapshot& frame) {
                     for (Vector2* place :
                          {&frame.bike.frame.position, &frame.bike.rearWheel.position,
                           &frame.bike.frontWheel.position, &frame.rider.position, &frame.centerOfMass})
                         place->x += 2e6f;
                 }),
                 FormatError);
}
