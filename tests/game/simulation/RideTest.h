/*
 * Gives tests a bike on level ground and rides it with fixed controls for a number of steps. Each
 * step hands over the input before the physics moves and updates the material last.
 */
#pragma once

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/levels/PlainGround.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PlayerPhysics.h"

#include <gtest/gtest.h>

/// A test that rides a bike, on 2 km of level dirt unless it makes another ground.
class RideTest : public testing::Test {
protected:
    static constexpr double step = Engine::Clock::fixedStep;

    static PlayerPhysics& MakeBike(const LevelGround& level) {
        auto& made = Engine::SceneObject::Create("Bike").Add<PlayerPhysics>();
        made.Init(level, false);
        return made;
    }

    static void Ride(PlayerPhysics& physics, const PhysicsInput& input, int steps) {
        for (int i = 0; i < steps; ++i) {
            physics.HandleInput(input);
            physics.UpdatePhysics(step);
            physics.UpdateMaterial();
        }
    }
    void Ride(const PhysicsInput& input, int steps) { Ride(physics, input, steps); }

    /// Metres per second.
    static float SpeedOf(const PlayerPhysics& physics) {
        // Only the way along x counts: backwards is negative.
        return PhysicsScale::ToMetres(physics.bike->rearWheel->velocity.x);
    }

    // Members are built from top to bottom, and each of the last two uses the one above it: the
    // ground must exist before MakeBike reads it.
    Engine::Application application;
    PlainGround ground{std::vector<float>(10000)};
    PlayerPhysics& physics = MakeBike(ground);
    Bike& bike = *physics.bike;
};
