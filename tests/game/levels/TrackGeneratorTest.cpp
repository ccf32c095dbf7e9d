/*
 * Tests generated tracks by measuring them and by riding them. Heights are sampled along a lap to
 * find level ends and the steepest places, and Ride sends a simulated bike over a track and tells
 * how far it got. For a ride the generated track is put into a LevelData, from which the level is
 * set up.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <cmath>

#include <gtest/gtest.h>

using Engine::Vector2;

namespace {

// The x that a racer reaches who does little more than throttle up to a speed in metres per second. He turns
// the bike so that it fits the ground on which it will land.
float Ride(const LevelData& data, float topSpeed) {
    Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    level.SetLevelData(data);
    auto& physics = Engine::SceneObject::Create("Bike").Add<PlayerPhysics>();
    physics.Init(level, false);
    physics.Respawn(PhysicsScale::ToPhysics({97, 0}));
    const float finish = 100 + data.trackData.lapLength();
    Vector2 position = PhysicsScale::ToMetres(physics.bike->centerOfMass);
    // At 60 steps a second this gives him 90 seconds. A fall or a lack of time ends the ride
    // early, and the x that is returned is then short of the finish.
    for (int step = 0; step < 60 * 90 && position.x < finish && !physics.bike->isCrashing; ++step) {
        const Vector2 last = std::exchange(position, PhysicsScale::ToMetres(physics.bike->centerOfMass));
        const Vector2 velocity = (position - last) * 60.0f;
        Vector2 landing = position;
        // The flight is foreseen step by step: fall grows by 9.8 / 3600 m, the gravity of one step
        // of 1/60 s. With the centre of mass 0.6 m or less above the ground the loop does not run,
        // and the slope beneath the bike counts.
        for (float fall = 0; landing.y > level.GetCachedElevation(landing.x) + 0.6f; fall += 9.8f / 3600)
            landing += velocity / 60.0f - Vector2(0, fall);
        const Engine::Vector3 slope = level.levelData().trackData.GetTangent(landing.x);
        const float angle = std::atan2(slope.y, slope.x) * 57.3f;
        // Keeps the turn between -180 and 180: ground at 10 and a frame at 350 give 20 and not
        // -340.
        const float turn = std::remainder(angle - physics.frameAngle(), 360.0f);

        PhysicsInput input;
        input.throttle = velocity.x < topSpeed && turn > -40;
        input.leanLeft = turn > 10;
        input.leanRight = turn < -10;
        physics.HandleInput(input);
        physics.UpdatePhysics(Engine::Clock::fixedStep);
        physics.UpdateMaterial();
    }
    return position.x;
}

}  // namespace

TEST(TrackGeneratorTest, TracksHaveNoWalls) {
    for (int seed = 0; seed < 60; ++seed) {
        SCOPED_TRACE(seed);
        TrackGenerator::Settings settings;
        // Goes from 0 in steps of 0.1 up to 1 at seed 10, and begins again at 0 with seed 11.
        settings.difficulty = static_cast<float>(seed % 11) / 10;
        const TrackData track = TrackGenerator(seed).Generate(settings);

        // Laps fit together, and the racers start on level ground.
        EXPECT_NEAR(track.lapLength(), settings.length, 80);
        EXPECT_NEAR(track.points.back()->position.y, 0, 1e-4);
        for (float x = 0; x < 20; ++x) {
            ASSERT_NEAR(track.GetElevation(x), 0, 1e-4);
            ASSERT_NEAR(track.GetElevation(track.lapLength() - x), 0, 1e-4);
        }
        // No gaps and no walls: nothing is steeper than 30 degrees.
        float last = 0;
        for (float x = 0; x < track.lapLength(); x += 0.1f) {
            const float height = track.GetElevation(x);
            // Between samples 0.1 m apart, 0.058 m is a slope of 0.58, about the tangent of 30
            // degrees.
            ASSERT_LT(std::abs(height - last), 0.058f) << x;
            last = height;
        }
    }
}

TEST(TrackGeneratorTest, ABikeGetsToTheFinishAtAnySpeed) {
    for (int seed = 0; seed < 3; ++seed) {
        TrackGenerator::Settings settings;
        settings.difficulty = static_cast<float>(seed) / 2;
        LevelData data;
        data.trackData = TrackGenerator(seed).Generate(settings);
        for (const float topSpeed : {8, 100})
            EXPECT_GE(Ride(data, topSpeed), 100 + data.trackData.lapLength()) << seed << ", " << topSpeed;
    }
}

TEST(TrackGeneratorTest, ASeedAlwaysGivesTheSameTrack) {
    const auto heights = [](int seed) {
        TrackData track = TrackGenerator(seed).Generate({});
        track.BuildCache(1);
        return track.cachedHeights;
    };
    EXPECT_EQ(heights(1), heights(1));
    EXPECT_NE(heights(1), heights(2));
}
