#include "game/race/FuzzyAI.h"

#include "engine/math/Portable.h"
#include "game/levels/Level.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/race/Player.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using VerletPhysics::Particle, VerletPhysics::PhysicsSystem, VerletPhysics::Vector2d;

// All lengths and speeds are in physics units, all angles in degrees.
namespace {

constexpr double groundedTime = 0.14;  // seconds; a wheel that left the ground later still counts as on it
constexpr int longestFlight = 3060;    // substeps that he looks ahead, three seconds

double AngleOf(const Vector2d& way) {
    return Engine::Atan2(way.y, way.x) * (180 / std::numbers::pi);
}

double PitchOf(const Bike& bike) {
    return AngleOf(bike.frontWheel->position() - bike.rearWheel->position());
}

double HeightAt(const Level& level, double x) {
    return static_cast<double>(level.GetCachedElevation(PhysicsScale::ToMetres(x)) *
                               PhysicsScale::meters2Verlet);
}

// The slope of the ground over a short way in front of a place.
double GroundAngle(const Level& level, double x, double way) {
    return AngleOf({way, HeightAt(level, x + way) - HeightAt(level, x)});
}

double PitchToGround(const Level& level, const Bike& bike) {
    return PitchOf(bike) - GroundAngle(level, bike.rearWheel->position().x, bike.rearWheel->radius);
}

// Where a wheel's centre is after so many substeps of free flight.
Vector2d PlaceAfter(const Particle& wheel, int substeps) {
    constexpr double dt = PhysicsSystem::maximumTimeStep;
    const double n = substeps;
    return wheel.position + wheel.motion() * n + PhysicsSystem::defaultGravity * (dt * dt * n * (n + 1) / 2);
}

// The substep of a free flight in which a wheel touches the ground; more than the longest flight when it is
// still in the air by then.
int FindLanding(const Level& level, const Particle& wheel, double radius) {
    constexpr int stride = 10;
    const auto touches = [&](int substeps) {
        const Vector2d place = PlaceAfter(wheel, substeps);
        return HeightAt(level, place.x) + radius > place.y;
    };
    for (int substeps = stride; substeps <= longestFlight; substeps += stride) {
        if (!touches(substeps)) continue;
        int first = substeps - stride + 1;
        while (!touches(first)) ++first;
        return first;
    }
    return longestFlight + 1;
}

}  // namespace

PhysicsInput FuzzyAI::HandleInput() {
    constexpr double longestReaction = 8;                   // steps between two decisions
    constexpr double carefulSpeed = 30, highestSpeed = 67;  // the best bike on level ground
    if (stepsToDecision-- <= 0 || !player->isStartGateOpen()) {
        decision = Decide();
        stepsToDecision = static_cast<int>(std::lround((1 - skill) * longestReaction));
    }
    PhysicsInput input = decision;
    if (player->physics->bike->frame->velocity.x > std::lerp(carefulSpeed, highestSpeed, courage))
        input.throttle = false;
    return input;
}

PhysicsInput FuzzyAI::Decide() {
    const Bike& bike = *player->physics->bike;
    if (player->hasCrossedFinishLine || bike.isCrashing) return {};
    if (!player->isStartGateOpen()) return {.leanRight = leans};
    if (!leans) return {.throttle = true};

    const bool isFrontGrounded = bike.frontWheelInAirForTime < groundedTime;
    const bool isRearGrounded = bike.rearWheelInAirForTime < groundedTime;
    if (isFrontGrounded && isRearGrounded) {
        // Leaning back presses the rear wheel down, which gives it grip, as long as the front stays low.
        constexpr double slowest = 8, highestFront = 2;
        const bool canLean =
            bike.rearWheel->velocity.x >= slowest && PitchToGround(*player->level, bike) < highestFront;
        return {.throttle = true, .leanLeft = canLean};
    }
    if (isRearGrounded) return RideWheelie(bike);
    if (isFrontGrounded) return {.throttle = true, .leanLeft = true};
    return Fly(bike);
}

PhysicsInput FuzzyAI::RideWheelie(const Bike& bike) {
    const double angle = PitchToGround(*player->level, bike);
    const auto& shock = *bike.frame->rearShock;
    const double shockRatio = shock.currentLength / shock.restLength;

    if (shockRatio < 0.5) return {.throttle = true, .leanRight = true};
    if (angle > 75 && shockRatio > 0.97) return {.brake = true, .leanRight = true};
    if (shockRatio > 0.98 && (angle > 55 || (angle > 40 && bike.rearWheelInAirForTime < 0.04))) {
        const bool wasBraking = player->physics->brakes->isBraking;
        return {.throttle = wasBraking, .brake = !wasBraking, .leanRight = true};
    }
    if (angle > 40 || isWheelieHigh) {
        isWheelieHigh = angle > 20;
        return {.throttle = true, .leanRight = true};
    }
    return {.throttle = true, .leanLeft = angle <= 5};
}

PhysicsInput FuzzyAI::Fly(const Bike& bike) const {
    const Level& level = *player->level;
    const Particle& rear = *bike.rearWheel->center;
    const double radius = bike.rearWheel->radius;
    const double pitch = PitchOf(bike);
    const int landing = std::min(FindLanding(level, *bike.frontWheel->center, bike.frontWheel->radius),
                                 FindLanding(level, rear, radius));
    if (landing > longestFlight) return {.leanLeft = (pitch < -5), .leanRight = (pitch > 5)};

    const double slope = GroundAngle(level, PlaceAfter(rear, landing).x, radius);
    constexpr double wanted = 15, tolerance = 3;  // he comes down on the rear wheel first
    const double relativePitch = pitch - slope;

    // With the nose far too high he brakes in every other decision, which turns it down.
    const bool brakes = relativePitch - wanted > 30 && player->physics->engine->throttling;
    return {.throttle = !brakes,
            .brake = brakes,
            .leanLeft = relativePitch < wanted - tolerance,
            .leanRight = relativePitch >= wanted + tolerance};
}
