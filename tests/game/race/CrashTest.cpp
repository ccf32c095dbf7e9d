/*
 * Runs whole races with scripted keys and watches a driver fall, tumble as a ragdoll and ride on.
 * Player::isRagdolling marks both turning points, and the race's step counter serves as the clock.
 * A ride is measured as a Crash record, so that runs with other frame lengths or without graphics
 * can be compared with the first. The other tests look at the place and the state in which the
 * driver is put back.
 */
#include "engine/core/Application.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/graphics/RiderGraphics.h"
#include "game/graphics/RiderHeadAim.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PlayerPhysics.h"
#include "tests/game/race/RaceTest.h"

using namespace Engine;

namespace {

/// What makes a ride end badly, and how long its frames are.
struct Ride {
    // Each entry holds from its step until the next one.
    std::vector<Pressed> keys;
    bool hasBeam;  ///< low above the track
    bool isShown = true;
};

struct Crash {
    int step = 0;       ///< since the start of the race
    int stepsDown = 0;  ///< until he rides again
    float x = 0;        ///< metres from the start line
    float wayBack = 0;  ///< metres from there to where he rides on
    // Compares the floats exactly, so equal rides have to match to the last bit.
    bool operator==(const Crash&) const = default;
};

// Builds a new application and race on each call, so that nothing carries over from one ride to
// the next.
Crash RideUntilTheCrashIsOver(const Ride& ride, const Application::Options& options, double frameTime) {
    Application application(options);
    TestRace race(
        {{.length = 40}, {.kind = TrackObstacle::Kind::Table, .length = 8, .height = 2}, {.length = 90}});
    if (ride.hasBeam) race.AddBeam(120);
    Player& player = race.AddDriver(ride.keys);
    player.SetShown(ride.isShown);
    race.core.StartRace();

    // Stops at 900 steps, so a driver who never falls, or never gets up, fails the checks instead
    // of hanging the test.
    const auto runWhile = [&](bool isDown) {
        while (player.isRagdolling == isDown && race.mode.steps < 900) application.loop.RunFrame(frameTime);
    };
    Crash crash;
    runWhile(false);
    crash.step = race.mode.steps;
    crash.x = player.distanceTraveled();
    runWhile(true);
    crash.stepsDown = race.mode.steps - crash.step;
    // Positive when he is put back behind the place of his fall, negative when he is put ahead of
    // it.
    crash.wayBack = crash.x - player.distanceTraveled();
    return crash;
}

}  // namespace

TEST(Crash, HeTumblesAndRidesOnNearbyAtAnyFrameRate) {
    const Ride ontoHisHead{{{0, {.throttle = true}}, {250, {.throttle = true, .leanRight = true}}}, false};
    const Ride intoABeam{{{0, {.throttle = true}}}, true};
    for (const Ride& ride : {ontoHisHead, intoABeam}) {
        const Crash crash = RideUntilTheCrashIsOver(ride, {}, Clock::fixedStep);
        EXPECT_GT(crash.stepsDown, 60);
        EXPECT_LT(crash.stepsDown, 65);
        EXPECT_LT(std::abs(crash.wayBack), 5);
        for (int i = 0; i < 2; ++i) EXPECT_EQ(RideUntilTheCrashIsOver(ride, {}, Clock::fixedStep), crash);
        // As in a window: frames are shorter than steps, and what is seen lies between two steps.
        const Crash seen = RideUntilTheCrashIsOver(ride, {.isFast = false}, 1.0 / 144);
        EXPECT_EQ(seen.step, crash.step);
        EXPECT_EQ(seen.x, crash.x);
        // The same ride with the player not shown must come out equal in every value, so the
        // physics may not depend on what is drawn.
        const Ride hidden{ride.keys, ride.hasBeam, false};
        EXPECT_EQ(RideUntilTheCrashIsOver(hidden, {}, Clock::fixedStep), crash);
    }
}

TEST(Crash, NobodyRidesOnWithHisHelmetInTheGround) {
    struct Turn {
        int from, until;  ///< steps
        bool isForward;
    };
    const Application application;
    TestRace race({{.length = 40},
                   {.kind = TrackObstacle::Kind::Table, .length = 16, .height = 2, .slope = 0.6f},
                   {.length = 90}});
    std::vector<Player*> players;
    // Two drivers lean back and one leans forward, over different stretches of steps, to come down
    // on the track at different angles.
    for (const auto& [from, until, isForward] : {Turn{160, 250, false}, {180, 240, false}, {300, 340, true}})
        players.push_back(
            &race.AddDriver({{0, {.throttle = true}},
                             {from, {.throttle = true, .leanLeft = !isForward, .leanRight = isForward}},
                             {until, {.throttle = true}}}));
    race.core.StartRace();
    while (race.mode.steps < 400) {
        Application::Current().RunFrame();
        for (const Player* player : players) {
            // The helmet may touch the ground during a tumble; the rule holds for those who ride.
            if (player->isRagdolling) continue;
            const SceneObject& head = *player->graphics->rider->headAim->face;
            // A point 0.1 above the face in the head's own frame, so it turns with the head. It
            // may sink 0.05 into the ground.
            const Vector3 helmet = head.transform.ToWorld({0, 0.1f, 0});
            EXPECT_GT(helmet.y, race.core.level->GetCachedElevation(helmet.x) - 0.05f);
        }
    }
}

TEST(Crash, NobodyRidesOnWithoutAWheel) {
    Application application;
    TestRace race({{.length = 100}, {.length = 100}});
    const Player& player = race.AddDriver({{0, {.throttle = true}}});
    race.core.StartRace();
    const auto runUntil = [&](bool isDown) {
        while (player.isRagdolling != isDown && race.mode.steps < 400) application.RunFrame();
    };
    // Lets him ride for two seconds first. At 60 steps a second that is step 120, so the fall has
    // to follow within ten steps of losing the wheel.
    application.RunFor(2);
    player.physics->bike->LoseFrontWheel();
    runUntil(true);
    EXPECT_LT(race.mode.steps, 130);
    runUntil(false);
    // Being put back also gives him his wheel again.
    EXPECT_FALSE(player.physics->bike->isWheelLost);
    EXPECT_LT(race.mode.steps, 400);
}

TEST(Crash, WhoFallsAgainAndAgainGetsALongerRunUp) {
    Application application;
    TestRace race({{.length = 100}, {.length = 100}});
    race.AddBeam(120);
    const Player& player = race.AddDriver({{0, {.throttle = true}}});
    race.core.StartRace();
    std::vector<float> waysBack;
    while (waysBack.size() < 9 && race.mode.steps < 6000) {
        const bool wasDown = player.isRagdolling;
        // Taken before the frame, because the frame in which he gets up also moves him to his new
        // place.
        const float x = player.distanceTraveled();
        application.RunFrame();
        if (wasDown && !player.isRagdolling) waysBack.push_back(x - player.distanceTraveled());
    }
    ASSERT_EQ(waysBack.size(), 9);
    EXPECT_NEAR(waysBack[1], waysBack[0], 3);
    // The way back grows by 10 by the fourth fall and by 20 by the seventh. The ninth is no longer
    // than that, so the growth has an end.
    EXPECT_NEAR(waysBack[3], waysBack[0] + 10, 3);
    for (const size_t late : {6, 8}) EXPECT_NEAR(waysBack[late], waysBack[0] + 20, 3);
}
