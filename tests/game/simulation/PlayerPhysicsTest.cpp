/*
 * Steps a simulated bike with scripted controls and checks its speed, crashes, torque, leaning and
 * snapshots. A step lasts a sixtieth of a second, so 5 * 60 steps are 5 s. Tests about hills,
 * slopes or exact repetition make another bike on a ground of their own. Respawn begins a new ride
 * on the same bike, which lets one test look at several rides.
 */
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/Gyro.h"
#include "game/simulation/PlayerSnapshot.h"
#include "tests/game/simulation/RideTest.h"

#include <bit>
#include <cmath>
#include <limits>

using VerletPhysics::Vector2d;
using Leaning = Gyro::Leaning;

#ifdef __SANITIZE_ADDRESS__
// Of the address sanitizer: calls functions with all memory that is taken and given back.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onTake)(const volatile void*, size_t),
                                                         void (*onGiveBack)(const volatile void*));
#endif

namespace {

using PlayerPhysicsTest = RideTest;

// A flat start, then hills that make a fast bike fly.
PlainGround MakeHills(int length) {
    std::vector<float> heights(static_cast<size_t>(length) * 5);
    // Heights lie 0.2 m apart, so the 50 that stay 0 are 10 m of flat start. The cosine begins at
    // 1, so the hills begin at 0 without a step; they rise to 2 m and repeat after about 105
    // heights, or 21 m.
    for (size_t i = 50; i < heights.size(); ++i)
        heights[i] = 1 - std::cos(static_cast<float>(i - 50) * 0.06f);
    return PlainGround(std::move(heights));
}

// Rides for ten minutes with changing controls, and begins anew wherever the bike crashes or the ground ends.
void RideForTenMinutes(PlayerPhysics& physics, float length) {
    constexpr PhysicsInput controls[]{{.throttle = true},
                                      {.throttle = true, .leanLeft = true},
                                      {.throttle = true, .leanRight = true},
                                      {.throttle = true},
                                      {.brake = true},
                                      {.brake = true, .leanRight = true},
                                      {}};
    int crashes = 0;
    for (int i = 0; i < 36000; ++i) {
        // Each entry holds for 50 steps, so the seven take 350 steps and then begin again.
        physics.HandleInput(controls[i / 50 % std::size(controls)]);
        physics.UpdatePhysics(Engine::Clock::fixedStep);
        physics.UpdateMaterial();
        ASSERT_TRUE(physics.isSane()) << "after " << i << " steps";
        const bool hasEnded = PhysicsScale::ToMetres(physics.bike->centerOfMass).x > length - 10;
        // A crashed bike tumbles on for a second before it begins anew, so that isSane is asked of
        // crashes too.
        if (!hasEnded && physics.bike->timeSinceRiderCrash < 1) continue;
        crashes += physics.bike->isCrashing;
        physics.Respawn({0, 0});
    }
    EXPECT_GT(crashes, 0);
}

}  // namespace

TEST_F(PlayerPhysicsTest, RidesAsABikeShould) {
    Ride({.throttle = true}, 5 * 60);
    EXPECT_LT(SpeedOf(physics), 25);
    Ride({.throttle = true}, 2 * 60);
    EXPECT_NEAR(SpeedOf(physics), 26, 1);
    Ride({.throttle = true}, 10 * 60);
    EXPECT_NEAR(SpeedOf(physics), 26, 1);
    Ride({.brake = true}, 3 * 60);
    EXPECT_GT(SpeedOf(physics), 3);
    Ride({.brake = true}, 2 * 60);
    EXPECT_NEAR(SpeedOf(physics), 0, 0.3);
    EXPECT_FALSE(bike.isCrashing);
}

// Whatever anybody changes in the simulation shows here to the last bit, on every processor and in every kind
// of build. Computer drivers are trained on these numbers.
TEST_F(PlayerPhysicsTest, RidesTheSameForEver) {
    std::vector<float> heights(2500);
    for (size_t i = 50; i < heights.size(); ++i) {
        // For i = 50 the wave is -1 and the height 0, for i = 100 it is 0 and the height 2 m. The
        // last bits of std::cos may differ between maths libraries, which would change the hash;
        // this does without it.
        const float wave = static_cast<float>((i - 50) % 100) / 50 - 1;  // each hill is a parabola
        heights[i] = 2 * (1 - wave * wave);
    }
    const PlainGround hills(std::move(heights));
    PlayerPhysics& rider = MakeBike(hills);
    uint64_t hash = 0;  // of all that moves, after each step
    const auto ride = [&](const PhysicsInput& input, int steps) {
        for (int i = 0; i < steps; ++i) {
            Ride(rider, input, 1);
            // Each coordinate's bits are mixed in by xor and a multiplication that wraps at 64
            // bits, so the order of objects and particles counts as much as their places. Even 0.0
            // and -0.0 give different hashes.
            for (const auto& object : rider.bike->physicsObjects())
                for (const auto& particle : object->particles())
                    for (const double value : {particle->position.x, particle->position.y})
                        hash = (hash ^ std::bit_cast<uint64_t>(value)) * 0x100000001b3;
        }
    };
    ride({.throttle = true}, 100);
    ride({.throttle = true, .leanLeft = true}, 10);
    ride({.throttle = true, .leanRight = true}, 15);
    ride({.throttle = true}, 40);
    ride({.brake = true}, 60);
    EXPECT_FALSE(rider.bike->isCrashing);
    // The hash is compared once before the crash and once after, and it runs on in between: if
    // only the second differs, the change lies in what follows the first 225 steps.
    EXPECT_EQ(hash, 6636294266348448776u);
    ride({.throttle = true, .leanLeft = true}, 300);
    EXPECT_TRUE(rider.bike->isCrashing);
    EXPECT_EQ(hash, 16965911810932188561u);
}

TEST_F(PlayerPhysicsTest, StaysInOnePieceOnFlatGround) {
    RideForTenMinutes(physics, 2000);
}

TEST_F(PlayerPhysicsTest, StaysInOnePieceOnHills) {
    const PlainGround hills = MakeHills(1000);
    RideForTenMinutes(MakeBike(hills), 1000);
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(PlayerPhysicsTest, TakesNoMemoryWhileRiding) {
    // Static, as the hooks are plain function pointers and their lambdas can capture nothing. It
    // also outlives the test, after which the hooks stay in place.
    static int count;
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++count; },
                                              [](const volatile void*) {});
    const auto rideAll = [&] {
        Ride({.throttle = true}, 60);
        Ride({.brake = true, .leanRight = true}, 60);
        Ride({.throttle = true, .leanLeft = true}, 200);
        EXPECT_TRUE(bike.isCrashing);
        physics.Respawn({0, 0});
    };
    rideAll();  // grows what grows once
    count = 0;
    rideAll();
    EXPECT_EQ(count, 0);
}
#endif

TEST_F(PlayerPhysicsTest, ABrokenStepCountsAsACrash) {
    Ride({.throttle = true}, 100);
    const Vector2d place = bike.centerOfMass;
    PlayerSnapshot snapshot;
    Engine::Log::SetSilent(true);
    // The infinite boost spoils the next step, which must end as a crash at the centre of mass
    // from before it, not at a place that is no number.
    bike.SetBoostMagnitude(std::numeric_limits<double>::infinity());
    Ride({.throttle = true}, 1);
    Engine::Log::SetSilent(false);
    EXPECT_TRUE(bike.isCrashing);
    EXPECT_EQ(bike.crashPosition, place);
    physics.MakeSnapshot(0, snapshot);
    Engine::MemoryStream stream;
    Engine::BinaryWriter writer(stream);
    ObjectSerializer::Serialize(snapshot, writer);
    stream.Seek(0);
    Engine::BinaryReader reader(stream);
    EXPECT_NO_THROW(ObjectSerializer::Deserialize(snapshot, reader)) << "all of it is numbers";

    physics.Respawn({0, 0});
    Ride({.throttle = true}, 420);
    EXPECT_NEAR(SpeedOf(physics), 26, 1);
}

TEST_F(PlayerPhysicsTest, TurnsKeysIntoControls) {
    // The rows run in order on one bike, and go has a lasting effect: the empty row after it still
    // throttles, while the throttle key then stops the throttling. Both leans at once cancel out.
    // Of these rows, only braking with a right lean turns brakeSoftly off.
    const struct {
        PhysicsInput input;
        bool throttles, brakes, brakesSoftly;
        Leaning leaning;
    } cases[]{
        {{}, false, false, true, Leaning::None},
        {{.throttle = true, .brake = true}, true, true, true, Leaning::None},
        {{.leanLeft = true, .leanRight = true}, false, false, true, Leaning::None},
        {{.brake = true, .leanLeft = true}, false, true, true, Leaning::Left},
        {{.brake = true, .leanRight = true}, false, true, false, Leaning::Right},
        // From here on it drives by itself.
        {{.go = true}, true, false, true, Leaning::None},
        {{}, true, false, true, Leaning::None},
        {{.throttle = true}, false, false, true, Leaning::None},
        {{.brake = true}, false, true, true, Leaning::None},
    };
    for (const auto& each : cases) {
        physics.HandleInput(each.input);
        EXPECT_EQ(physics.engine->throttling, each.throttles);
        EXPECT_EQ(physics.brakes->isThrottling, each.throttles);
        EXPECT_EQ(physics.brakes->isBraking, each.brakes);
        EXPECT_EQ(physics.brakes->brakeSoftly, each.brakesSoftly);
        EXPECT_EQ(physics.gyro->leaning, each.leaning);
    }
    bike.Crash();
    physics.HandleInput({.throttle = true, .brake = true, .leanLeft = true});
    EXPECT_FALSE(physics.engine->throttling || physics.brakes->isBraking || physics.autoThrottling);
    EXPECT_EQ(physics.gyro->leaning, Leaning::None);
}

TEST_F(PlayerPhysicsTest, TheEngineIsStrongestAtItsPeak) {
    const struct {
        // The torque grows evenly from 270 at rest to 350 at 71, so halfway, at 35.5, it is 310.
        // Past 71 it drops to 46 at 80, with (350 + 46) / 2 = 198 halfway at 75.5, and it stays
        // flat beyond either end.
        double speed, torque;
    } cases[]{{-5, 270}, {0, 270}, {35.5, 310}, {71, 350}, {75.5, 198}, {80, 46}, {100, 46}};
    for (const double factor : {1.0, 0.5}) {
        physics.engine->torqueMultiplier = factor;
        for (const auto& each : cases)
            EXPECT_NEAR(physics.engine->GetTorque(each.speed), each.torque * factor, 1e-9);
    }
}

TEST_F(PlayerPhysicsTest, LeaningTurnsTheBikeInTheAir) {
    const auto fly = [&](const PhysicsInput& input) {
        // Each flight begins high enough that a second passes without touching the ground, which
        // would turn the bike as well.
        physics.Respawn({50, 100});
        Ride(input, 60);
        return physics.gyro->bikeAngle;
    };
    EXPECT_LT(fly({.leanLeft = true}), -0.5);
    EXPECT_GT(fly({.leanRight = true}), 0.5);
    EXPECT_NEAR(fly({}), 0, 0.2);
}

TEST_F(PlayerPhysicsTest, ShowsItselfInMetresFromTheStartLine) {
    physics.Respawn(PhysicsScale::ToPhysics({90, 0}));
    PlayerSnapshot before, after;
    physics.MakeSnapshot(100, before);
    EXPECT_TRUE(before.dontInterpolate);
    // 90 m along the ground, less the 100 m of the start line, is -10; the rear wheel's centre
    // lies about 0.3 m further on and as high.
    EXPECT_NEAR(before.bike.rearWheel.position.x, -10 + 0.3f, 0.1f);
    EXPECT_NEAR(before.bike.rearWheel.position.y, 0.3f, 0.1f);

    physics.dontInterpolateThisFrame = false;
    Ride({.throttle = true, .leanLeft = true}, 40);
    physics.MakeSnapshot(100, before);
    Ride({.throttle = true, .leanLeft = true}, 1);
    physics.MakeSnapshot(100, after);
    EXPECT_FALSE(after.dontInterpolate);
    EXPECT_TRUE(after.input.throttle && after.input.leanLeft);
    EXPECT_FALSE(after.input.brakes || after.input.leanRight);
    EXPECT_TRUE(after.hasRearWheelContact);
    EXPECT_FALSE(after.hasFrontWheelContact);
    EXPECT_NEAR(after.bike.rearWheel.contactAngle, -90, 20);
    const Engine::Vector2 way = after.bike.frontWheel.position - before.bike.frontWheel.position;
    EXPECT_NEAR(after.bike.frontWheel.velocity.x, way.x * 60, 1e-3);
    EXPECT_NEAR(after.bike.frontWheel.velocity.y, way.y * 60, 1e-3);
    // The front rises: counter-clockwise, which counts as negative.
    EXPECT_GT(after.bike.frame.angle, before.bike.frame.angle);
    // Unlike the wheel's velocity, this is the change per step and not per second, with the sign
    // turned round: a frame angle that grows from 20 to 21 gives -1.
    EXPECT_NEAR(after.bike.frame.angularVelocity, before.bike.frame.angle - after.bike.frame.angle, 1e-4);
}

TEST_F(PlayerPhysicsTest, StandsOnTheGroundOfItsLevel) {
    const PlainGround raised(std::vector<float>(1000, 2.f));
    physics.UpdateLevel(raised);
    physics.Respawn(PhysicsScale::ToPhysics({20, 2}));
    Ride({}, 60);
    EXPECT_NEAR(PhysicsScale::ToMetres(bike.rearWheel->position()).y, 2.3f, 0.1f);
    EXPECT_FALSE(bike.isAirborne);
}

TEST_F(PlayerPhysicsTest, SettlesOnASlopeAtTheStart) {
    for (const float slope : {-0.15f, 0.05f}) {
        std::vector<float> heights(100);
        for (size_t i = 0; i < heights.size(); ++i) heights[i] = slope * 0.2f * static_cast<float>(i);
        const PlainGround hill(heights);
        // No step is ridden here, so Init alone must bring both wheels to rest on the slope. At
        // -0.15, a wheel 1 m further on stands 0.15 m lower.
        const Bike& standing = *MakeBike(hill).bike;
        const Vector2d way = standing.frontWheel->position() - standing.rearWheel->position();
        EXPECT_NEAR(way.y / way.x, slope, 0.03) << slope;
    }
}
