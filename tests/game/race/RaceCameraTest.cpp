/*
 * Steps the race camera by hand behind racers that the tests move themselves, and checks where it
 * stands and what it shows. A racer is first tracked and then, where a test needs it, made the
 * current player; his gate decides between the near and the far offset. The last test leaves the
 * current player unset and lets a spectator choose among three racers.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "game/levels/Level.h"
#include "game/race/RaceCamera.h"

#include <gtest/gtest.h>

using Engine::SceneObject, Engine::Vector2, Engine::Vector3;
using Mode = RaceCamera::Mode;

namespace {

struct TestRacer : Racer {
    Vector3 place{100, 1, 0};
    bool isGateOpen = false;

    // There is nothing to load here, so he counts as ready at once.
    TestRacer() { hasFinishedLoading = true; }
    Vector3 centerOfMass() const override { return place; }
    float distanceTraveled() const override { return place.x - 100; }
    bool isStartGateOpen() const override { return isGateOpen; }
};

/// 400 m of flat ground with the start line at x = 100.
struct RaceCameraTest : testing::Test {
    Engine::Application application;
    Level& level = SceneObject::Create("Level").Add<Level>();
    SceneObject& object = SceneObject::Create("Camera", &level.object());
    // The comma adds the drawing camera first and then binds the reference to the race camera, so
    // both sit on one object in that order.
    RaceCamera& camera = (object.Add<Engine::Camera>(), object.Add<RaceCamera>());

    RaceCameraTest() {
        LevelData data;
        data.trackData.AddExtents();
        level.SetLevelData(data);
    }

    TestRacer& AddRacer(float x = 100, float z = 0) {
        auto& racer = SceneObject::Create("Racer").Add<TestRacer>();
        racer.place = {x, 1, z};
        // Tracking alone does not make him the current player; the tests set that themselves.
        camera.Track(racer);
        return racer;
    }
    /// Returns where the camera stands after some steps.
    Vector3 Run(int steps) {
        // Stepping by hand lets a test move the racer between two steps.
        for (int i = 0; i < steps; ++i) camera.FixedTick();
        application.RunFrame();
        return object.transform.position();
    }
};

}  // namespace

TEST_F(RaceCameraTest, WaitsAtTheStartAndDrawsBackWhenTheGateOpens) {
    // No racer is there yet, so the camera waits at the start line with the near offset.
    EXPECT_NEAR(Run(120).x, 100 + camera.offsetZoomedIn.x, 0.01f);
    TestRacer& racer = AddRacer();
    camera.currentPlayer = racer;
    // Compared exactly, here and below: the zoom has to arrive at its offset, not just come near
    // it.
    EXPECT_EQ(Run(60).z, camera.offsetZoomedIn.z);
    racer.isGateOpen = true;
    EXPECT_EQ(Run(180).z, camera.offset.z);
}

TEST_F(RaceCameraTest, KeepsAFastRacerInView) {
    TestRacer& racer = AddRacer();
    camera.currentPlayer = racer;
    racer.isGateOpen = true;
    Run(60);
    float speed = 0;  // metres per second
    for (int i = 0; i < 600; ++i) {
        // Gains 4 m/s each second and reaches 26 m/s after 390 of the 600 steps, so the last 210
        // are ridden at full speed.
        speed = std::min(speed + 4.0f / 60, 26.0f);
        racer.place.x += speed / 60;
        // The height swings between 1 and 13 m. A jump lasts about 126 steps and ends abruptly,
        // which is the hardest moment for a camera that follows smoothly.
        racer.place.y = 1 + 12 * static_cast<float>(std::abs(std::sin(i / 40.0)));  // jumps of 12 m
        Run(1);
        ASSERT_TRUE(camera.IsInsideViewfrustum(racer.place)) << "step " << i;
        ASSERT_LT(racer.place.x, camera.ViewCenterInWorld(0)->x) << "there must be more to see ahead";
    }
}

TEST_F(RaceCameraTest, ShowsTheWholeRacerInANarrowWindow) {
    TestRacer& racer = AddRacer(100, -1.5f);  // the lane that is nearest
    camera.currentPlayer = racer;
    camera.offset = {5.5f, 2.8f, -16};
    camera.offsetZoomedIn = {4, 2, -8};
    camera.turnZoomedIn = 27;
    // Full height but 0.4 of the width, so little room is left on either side of the racer.
    object.Find<Engine::Camera>()->viewport = {0, 0, 0.4f, 1};
    // A closed gate tests the near offset with its own turn, an open one the far offset. A metre
    // on both sides stands for the whole racer.
    for (const bool isGateOpen : {false, true}) {
        racer.isGateOpen = isGateOpen;
        Run(300);
        EXPECT_TRUE(camera.IsInsideViewfrustum(racer.place - Vector3(1, 0, 0))) << isGateOpen;
        EXPECT_TRUE(camera.IsInsideViewfrustum(racer.place + Vector3(1, 0, 0))) << isGateOpen;
    }
}

TEST_F(RaceCameraTest, ShowsTheRacerAtOnceAfterARestart) {
    TestRacer& racer = AddRacer(300);
    camera.currentPlayer = racer;
    Run(300);
    // Sets him back 200 m at one blow. A single frame follows the restart, so the camera has no
    // time to catch up gradually.
    racer.place.x = 100;
    camera.OnRestart();
    application.RunFrame();
    EXPECT_TRUE(camera.IsInsideViewfrustum(racer.place));
    EXPECT_TRUE(camera.IsInsideViewfrustum(racer.place + Vector3(2, 0, 0)));
}

TEST_F(RaceCameraTest, ShowsMuchOfTheWayAhead) {
    TestRacer& racer = AddRacer();
    camera.currentPlayer = racer;
    camera.offset = {4.6f, 2, -12.5f};
    camera.turnAhead = 24;
    racer.isGateOpen = true;
    // 500 steps at 20 m/s cover about 167 m, which ends well before the 400 m of ground do.
    for (int i = 0; i < 500; ++i) {
        racer.place.x += 20.0f / 60;
        Run(1);
    }
    EXPECT_TRUE(camera.IsInsideViewfrustum(racer.place - Vector3(1, 0, 0)));
    // The way he rides in the next 0.75 s, 15 m, must be in view.
    EXPECT_TRUE(camera.IsInsideViewfrustum(racer.place + Vector3(0.75f * 20, 0, 0)));
}

TEST_F(RaceCameraTest, ShowsTheWayBetweenTwoSteps) {
    TestRacer& racer = AddRacer();
    camera.currentPlayer = racer;
    const float before = Run(90).x;
    racer.place.x += 2;
    const float after = Run(1).x;
    // A quarter of the way from one step to the next: between 104 and 104.4 the camera would stand
    // at 104.1.
    application.clock.stepShare = 0.25;
    camera.OnFrame();
    EXPECT_FLOAT_EQ(object.transform.position().x, before + (after - before) / 4);
}

TEST_F(RaceCameraTest, LetsASpectatorChoose) {
    // Added in another order than they ride: last is at 110, second at 120 and first at 130. Going
    // to the next player moves forward along the track.
    TestRacer& second = AddRacer(120, 1);
    TestRacer& first = AddRacer(130, 0.5f);
    TestRacer& last = AddRacer(110, -1);
    camera.SetMode(Mode::SpectatePlayer);
    EXPECT_EQ(camera.spectatePlayer(), &last) << "he is nearest";
    // Nobody is behind him, so the choice stays instead of jumping to the front.
    camera.PreviousPlayer();
    EXPECT_EQ(camera.spectatePlayer(), &last);
    camera.NextPlayer();
    EXPECT_EQ(camera.spectatePlayer(), &second);
    camera.NextPlayer();
    // One call more than there are racers ahead; the choice stays on the first and does not begin
    // again at the last.
    camera.NextPlayer();
    EXPECT_EQ(camera.spectatePlayer(), &first);

    camera.SetMode(Mode::SpectateLeader);
    // The first is farthest along but has not finished, so he loses to both finishers, between
    // whom the shorter time decides.
    last.hasCrossedFinishLine = second.hasCrossedFinishLine = true;
    last.raceTime = 20;
    second.raceTime = 21;
    Run(31);
    EXPECT_EQ(camera.spectatePlayer(), &last) << "he was the fastest";
    // Destroys him at once, so last must not be used from here on. The camera has to drop him too
    // and pass to the next best time, 21.
    last.object().RemoveNow();
    Run(31);
    EXPECT_EQ(camera.spectatePlayer(), &second);
}
