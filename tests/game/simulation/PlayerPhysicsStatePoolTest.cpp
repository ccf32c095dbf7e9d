/*
 * Rides at full throttle while a pool takes the bike's state after each step, then checks that the
 * pool can put the bike back or go on from an earlier time. The fixture's time counts on across
 * calls, so two calls of Record(3) make one recording of 6 s.
 */
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/simulation/PlayerPhysicsStatePool.h"
#include "tests/game/simulation/RideTest.h"

namespace {

class PlayerPhysicsStatePoolTest : public RideTest {
protected:
    // Rides on while it records.
    void Record(float seconds) {
        for (const float end = time + seconds; time < end; time += Engine::Clock::fixedStepFloat) {
            Ride({.throttle = true}, 1);
            pool.Record(bike, time);
        }
    }
    double place() const { return bike.frontWheel->position().x; }

    PlayerPhysicsStatePool pool;
    float time = 0;
};

}  // namespace

TEST_F(PlayerPhysicsStatePoolTest, GoesBackToTheNearestMoment) {
    Record(3);
    const double there = place();
    Record(3);
    EXPECT_NEAR(pool.recordingLength(), 6, 0.2f);

    pool.RestoreBikeToTime(bike, 3, true);
    EXPECT_NEAR(place(), there, 4);
    EXPECT_GT(bike.frontWheel->center->motion().x, 0);
    const double before = place();
    Ride({.throttle = true}, 1);
    EXPECT_GT(place(), before + 0.3) << "rides on as fast as it was";

    pool.RestoreBikeToTime(bike, 3, false);
    EXPECT_EQ(place(), before);
    EXPECT_EQ(bike.frontWheel->center->motion(), VerletPhysics::Vector2d::zero);
    // 100 s lies past the end, so the state at 6 s is taken: at steady acceleration, twice the
    // time makes four times the way.
    pool.RestoreBikeToTime(bike, 100, true);
    EXPECT_NEAR(place(), there * 4, there);
}

TEST_F(PlayerPhysicsStatePoolTest, GoesOnFromAnEarlierMoment) {
    Record(4);
    pool.Restart(2);
    EXPECT_NEAR(pool.recordingLength(), 2, 0.3f);
    const PlayerPhysicsStatePool copy = pool;
    pool.Restart(-1);
    EXPECT_EQ(pool.recordingLength(), 0);
    EXPECT_GT(copy.recordingLength(), 0);

    const double here = place();
    Engine::Log::SetSilent(true);
    pool.RestoreBikeToTime(bike, 1, true);
    Engine::Log::SetSilent(false);
    EXPECT_EQ(place(), here);

    // The length is the time of the latest state, so had the crashed bike been taken, it would be
    // 5 here.
    bike.Crash();
    pool.Record(bike, 5);
    EXPECT_EQ(pool.recordingLength(), 0);
    physics.Respawn({0, 0});
    pool.Record(bike, 6);
    EXPECT_EQ(pool.recordingLength(), 6);
}
