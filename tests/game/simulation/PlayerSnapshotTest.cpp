/*
 * Checks that a PlayerSnapshot comes back from its bytes as it was, and that two of them blend
 * into one that lies between. Sample numbers the fields by counting up, so a value that lands in
 * the wrong field is noticed.
 */
#include "game/simulation/PlayerSnapshot.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// A snapshot whose numbers all differ.
PlayerSnapshot Sample(float last) {
    // Counts on from last in the order of the braces: bodies and wheels take 24 numbers, so
    // Sample(0) has timestamp 25 and Sample(10) has 35. The two differ by 10 in each number.
    const auto next = [&last] { return last += 1; };
    PlayerSnapshot snapshot;
    for (PlayerSnapshot::Body* body : {&snapshot.bike.frame, &snapshot.rider})
        *body = {{next(), next()}, {next(), next()}, next(), next()};
    for (PlayerSnapshot::Bike::Wheel* wheel : {&snapshot.bike.rearWheel, &snapshot.bike.frontWheel})
        *wheel = {{next(), next()}, {next(), next()}, next(), next()};
    snapshot.timestamp = next();
    snapshot.centerOfMass = {next(), next()};
    snapshot.hasRearWheelContact = true;
    snapshot.input.leanLeft = true;
    return snapshot;
}

std::string BytesOf(const PlayerSnapshot& snapshot) {
    MemoryStream stream;
    BinaryWriter writer(stream);
    ObjectSerializer::Serialize(snapshot, writer);
    return stream.content;
}

PlayerSnapshot Read(std::string bytes, PlayerSnapshot snapshot = {}) {
    MemoryStream stream(std::move(bytes));
    BinaryReader reader(stream);
    ObjectSerializer::Deserialize(snapshot, reader);
    return snapshot;
}

}  // namespace

TEST(PlayerSnapshotTest, ReadsBackWhatWasWritten) {
    PlayerSnapshot snapshot = Sample(0);
    EXPECT_EQ(BytesOf(snapshot).size(), 118u);
    for (bool hasFinished : {false, true}) {
        for (bool isInGate : {false, true}) {
            snapshot.hasCrossedFinishLine = hasFinished;
            snapshot.isStuckInStartGate = isInGate;
            snapshot.lap = -1;
            snapshot.startGateAngle = 90;
            const std::string bytes = BytesOf(snapshot);
            const PlayerSnapshot read = Read(bytes);
            EXPECT_EQ(BytesOf(read), bytes);
            // Once the finish is crossed the lap is not kept, and the gate angle is kept only
            // while in the gate; what is left out reads as 0.
            EXPECT_EQ(read.lap, hasFinished ? 0 : -1);
            EXPECT_EQ(read.startGateAngle, isInGate ? 90 : 0);
            EXPECT_EQ(read.bike.frontWheel.contactAngle, snapshot.bike.frontWheel.contactAngle);
            EXPECT_EQ(read.rider.position, snapshot.rider.position);
            EXPECT_TRUE(read.input.leanLeft);
        }
    }
}

TEST(PlayerSnapshotTest, BlendsTwoSnapshots) {
    PlayerSnapshot from = Sample(0), to = Sample(10);
    from.bike.frame.angle = 350;
    to.bike.frame.angle = 10;
    to.isCrashing = to.input.throttle = true;
    from.lap = 0, to.lap = 1;

    PlayerSnapshot blend;
    blend.startGateAngle = blend.bike.airborneForTime = 7;
    blend.Interpolate(from, to, 0.5f);
    // The short way from 350 to 10 leads over 360, and half of its 20 degrees is 10; the result is
    // not wrapped to 0.
    EXPECT_EQ(blend.bike.frame.angle, 360);
    EXPECT_EQ(blend.timestamp, from.timestamp + 5);
    EXPECT_EQ(blend.rider.velocity, from.rider.velocity + 5.0f);
    EXPECT_EQ(blend.lap, 0);
    EXPECT_TRUE(blend.isCrashing && blend.input.throttle);
    EXPECT_EQ(blend.startGateAngle, 7);
    EXPECT_EQ(blend.bike.airborneForTime, 7);

    // Flags come from the nearer snapshot, and from the later one at exactly 0.5.
    blend.Interpolate(from, to, 0.4f);
    EXPECT_FALSE(blend.isCrashing || blend.input.throttle);
    blend.Interpolate(from, to, 3);
    EXPECT_EQ(blend.timestamp, to.timestamp);

    // Set in the earlier snapshot, this turns blending off, so even at 0.9 the result is that
    // snapshot.
    from.dontInterpolate = true;
    blend.Interpolate(from, to, 0.9f);
    EXPECT_EQ(BytesOf(blend), BytesOf(from));
}
