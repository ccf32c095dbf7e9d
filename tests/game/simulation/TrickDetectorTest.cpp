/*
 * Feeds a trick detector hand-made frames of a tenth of a second and compares what it tells with a
 * short expected text. The fixture writes the bike's angle and wheel times straight into the
 * state, and each look hands that state to the detector, so a test decides what a frame contains.
 * The listener strings events together in the order they come and adds up the values told frame by
 * frame.
 */
#include "game/simulation/Gyro.h"
#include "game/simulation/PlayerSnapshot.h"
#include "game/simulation/TrickDetector.h"
#include "game/simulation/TrickWatcher.h"
#include "tests/game/simulation/RideTest.h"

#include <cmath>
#include <sstream>

#include <glm/trigonometric.hpp>

namespace {

/// Writes down what it hears, without what comes in every frame.
struct Notes : TrickWatcher {
    std::ostringstream text;
    float wheelieTime = 0, airTime = 0;  ///< as told frame by frame
    int crashFrames = 0;

    void OnCrossFinishLine() override { text << "finish "; }
    void OnCrash() override { ++crashFrames; }
    void OnLap(int completedLaps) override { text << "lap" << completedLaps << " "; }
    void OnBackflipCompleted() override { text << "backflip "; }
    void OnFrontflipCompleted() override { text << "frontflip "; }
    void OnWheelie(float, float frameTime) override { wheelieTime += frameTime; }
    // Rounding to tenths hides the error of added floats, and a whole number prints without a
    // point, hence "air1" for one second.
    void OnWheelieCompleted(float time) override { text << "wheelie" << std::round(time * 10) / 10 << " "; }
    void OnNosieCompleted(float time) override { text << "nosie" << std::round(time * 10) / 10 << " "; }
    void OnAirTime(float added) override { airTime += added; }
    void OnAirTimeCompleted(float time) override { text << "air" << std::round(time * 10) / 10 << " "; }
};

struct TrickDetectorTest : RideTest {
    Notes notes;
    TrickDetector detector{notes};
    PlayerSnapshot snapshot;

    void Look(int frames = 1) {
        for (int i = 0; i < frames; ++i) detector.CheckForTricks(physics, snapshot, 0.1f);
    }
    /// Turns the bike by equal angles, in degrees, from one frame to the next.
    void Turn(float from, float to, float step) {
        // Measures the way from the start, so one loop turns both ways and includes the end: 0 to
        // -360 by -10 makes 37 frames. A step of 0 would never end.
        for (float angle = from; std::abs(angle - from) <= std::abs(to - from); angle += step) {
            // Wrapped to -180 to 180, so -190 arrives as 170 and a full turn holds one such jump.
            physics.gyro->bikeAngle = glm::radians(std::remainder(angle, 360.0f));
            Look();
        }
    }
    void SetInAir(double front, double rear) {
        bike.frontWheelInAirForTime = front;
        bike.rearWheelInAirForTime = rear;
        bike.isFrontWheelInAir = front > 0.2;
        bike.isRearWheelInAir = rear > 0.2;
        bike.airborneForTime = std::min(front, rear);
        bike.isAirborne = bike.airborneForTime > 0.2;
    }
};

}  // namespace

TEST_F(TrickDetectorTest, CountsFlipsOnce) {
    const struct {
        float from, to, step;
        const char* expected;
    } turns[]{
        {0, -360, -10, "backflip "},
        {0, 360, 10, "frontflip "},
        {0, -720, -40, "backflip backflip "},
        {0, -270, -10, ""},   // not quite round
        {0, -400, -100, ""},  // too quick to follow
        {-5, 5, 1, ""},       // just riding
    };
    for (const auto& turn : turns) {
        notes.text.str("");
        // The row that stops at -270 would otherwise leave three quarters of a flip to the next
        // one.
        detector.Reset();
        Turn(turn.from, turn.to, turn.step);
        EXPECT_EQ(notes.text.str(), turn.expected) << turn.to << " by " << turn.step;
    }
}

TEST_F(TrickDetectorTest, GivesUpAFlipThatGoesBack) {
    // 200 + 200 + 270 degrees are more than one turn, but the way back undoes the first part and
    // the last stops short.
    Turn(0, -200, -10);
    Turn(-200, 0, 10);
    Turn(0, -270, -10);
    EXPECT_EQ(notes.text.str(), "");
}

TEST_F(TrickDetectorTest, MeasuresWheeliesUntilTheWheelIsDown) {
    SetInAir(0.3, 0);
    Look(5);
    SetInAir(0.8, 0.3);  // a jump out of the wheelie
    Look(5);
    SetInAir(1.3, 0);
    Look(2);
    EXPECT_EQ(notes.text.str(), "air0.3 ");
    SetInAir(0, 0);
    Look(2);
    SetInAir(0, 0.3);
    Look(4);
    SetInAir(0, 0);
    Look(2);
    // The wheelie's 0.7 is 5 + 2 frames of 0.1; the 5 frames of the jump between them don't count.
    EXPECT_EQ(notes.text.str(), "air0.3 wheelie0.7 nosie0.4 ");
}

TEST_F(TrickDetectorTest, AddsUpTheAirTimeOfEachJump) {
    for (int jump = 0; jump < 2; ++jump) {
        for (const double time : {0.1, 0.25, 0.6, 1.0}) {
            SetInAir(time, time);
            Look();
        }
        SetInAir(0, 0);
        Look(2);
    }
    EXPECT_EQ(notes.text.str(), "air1 air1 ");
    EXPECT_FLOAT_EQ(notes.airTime, 2);
}

// The bike stands still as it crashed, with its front wheel up, until the rider comes back to it.
TEST_F(TrickDetectorTest, CountsNoTricksOfACrashedBike) {
    SetInAir(0.5, 0.3);
    Look(2);
    snapshot.isCrashing = true;
    Look(10);
    SetInAir(0.5, 0);
    Look(10);
    snapshot.isCrashing = false;
    SetInAir(0, 0);
    Look();
    // Both stretches of 10 frames count as crashed, and the jump begun before them must not be
    // told afterwards either.
    EXPECT_EQ(notes.crashFrames, 20);
    EXPECT_EQ(notes.wheelieTime, 0);
    EXPECT_EQ(notes.text.str(), "");
}

TEST_F(TrickDetectorTest, TellsLapsAndTheFinishAndThenNothing) {
    for (const int lap : {-1, -1, 0, 1, 1}) {
        snapshot.lap = lap;
        Look();
    }
    snapshot.hasCrossedFinishLine = true;
    snapshot.lap = 2;
    Look();
    snapshot.lap = 3;
    Look();
    // A lap is told when it changes, the first -1 too; the finish comes before lap2 of the same
    // frame, and lap 3 is no longer told.
    EXPECT_EQ(notes.text.str(), "lap-1 lap0 lap1 finish lap2 ");
}
