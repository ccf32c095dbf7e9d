#include "game/race/FuzzyAI.h"

#include "game/levels/Level.h"
#include "game/levels/StartLine.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/Player.h"
#include "game/simulation/PlayerPhysics.h"

#include <cmath>

#include <glm/trigonometric.hpp>

using Engine::Vector2;

namespace {

constexpr double groundedFor = 0.14;  // seconds without contact up to which a wheel counts as on the ground

float AngleOf(const Vector2& way) {
    return glm::degrees(std::atan2(way.y, way.x));
}

}  // namespace

PhysicsInput FuzzyAI::HandleInput() {
    const Bike& bike = *player->physics->bike;
    if (player->hasCrossedFinishLine || bike.isCrashing) return {};
    if (!player->isStartGateOpen()) return {.leanRight = true};

    const bool isFrontDown = bike.frontWheelInAirForTime < groundedFor;
    const bool isRearDown = bike.rearWheelInAirForTime < groundedFor;
    if (isFrontDown && isRearDown) {
        const bool isSlow = bike.rearWheel->velocity.x < 18;
        return {.throttle = true, .leanLeft = !isSlow, .leanRight = isSlow};
    }
    if (isRearDown) return RideOnRearWheel();
    if (isFrontDown) return {.throttle = true, .leanLeft = true};
    return Fly();
}

PhysicsInput FuzzyAI::RideOnRearWheel() {
    const Bike& bike = *player->physics->bike;
    const auto rear = Vector2(bike.rearWheel->position());
    const float angle = Pitch() - SlopeAt(rear.x);
    const auto shock =
        static_cast<float>(bike.frame->rearShock->currentLength / bike.frame->rearShock->restLength);

    if (shock < 0.5f) return {.throttle = true, .leanRight = true};
    if (angle > 75 && shock > 0.97f) return {.brake = true, .leanRight = true};
    const bool isAboutToTurnOver = angle > 55 || (angle > 40 && bike.rearWheelInAirForTime < 0.04);
    if (shock > 0.98f && isAboutToTurnOver) {
        // Brakes in every other step.
        const bool brakes = !player->physics->brakes->isBraking;
        return {.throttle = !brakes, .brake = brakes, .leanRight = true};
    }
    if (angle > 40 || isWheelieHigh) {
        isWheelieHigh = angle > 20;
        return {.throttle = true, .leanRight = true};
    }
    return {.throttle = true, .leanLeft = angle <= 5};
}

PhysicsInput FuzzyAI::Fly() const {
    constexpr float longest = 3;  // seconds
    const float pitch = Pitch();
    Flight front = FrontWheel(), rear = RearWheel();
    const Flight start = rear;
    FindHit(front, longest);
    FindHit(rear, longest);
    if (!front.didHit && !rear.didHit) return {.leanLeft = pitch<-5, .leanRight = pitch> 5};

    if (front.time < rear.time) {
        // The front wheel lands first: look where the rear one is by then.
        rear = start;
        while (front.time >= rear.time) Fall(rear);
    }
    const float slope = SlopeAt(rear.position.x);
    const float wanted = slope > 20 ? 20 : 30;
    const float angle = pitch - slope;
    // Far too steep: brakes in every other step, to turn the nose down.
    const bool brakes = angle - wanted > 30 && player->physics->engine->throttling;
    return {.throttle = !brakes,
            .brake = brakes,
            .leanLeft = angle < wanted - 5,
            .leanRight = angle >= wanted + 5};
}

FuzzyAI::Flight FuzzyAI::FrontWheel() const {
    const VerletPhysics::Wheel& wheel = *player->physics->bike->frontWheel;
    return {Vector2(wheel.center->position), Vector2(wheel.center->oldPosition),
            static_cast<float>(wheel.radius)};
}

FuzzyAI::Flight FuzzyAI::RearWheel() const {
    const VerletPhysics::ParticleWheel& wheel = *player->physics->bike->rearWheel;
    return {Vector2(wheel.center->position), Vector2(wheel.center->oldPosition),
            static_cast<float>(wheel.radius)};
}

void FuzzyAI::Fall(Flight& wheel) const {
    const Bike& bike = *player->physics->bike;
    const auto step = static_cast<float>(bike.maximumTimeStep);
    const Vector2 way = wheel.position - wheel.oldPosition;
    wheel.oldPosition = wheel.position;
    wheel.position += way + Vector2(bike.gravity()) * step * step;
    wheel.time += step;
}

void FuzzyAI::FindHit(Flight& wheel, float longest) const {
    while (wheel.time <= longest) {
        const float before = wheel.time;
        Fall(wheel);
        if (HeightAt(wheel.position.x) + wheel.radius <= wheel.position.y) continue;
        wheel.didHit = true;
        wheel.time = before;
        return;
    }
}

float FuzzyAI::HeightAt(float x) const {
    return player->level->GetCachedElevation(x * PhysicsScale::verlet2Meters) * PhysicsScale::meters2Verlet;
}

float FuzzyAI::SlopeAt(float x) const {
    const auto radius = static_cast<float>(player->physics->bike->rearWheel->radius);
    return AngleOf({radius, HeightAt(x + radius) - HeightAt(x)});
}

float FuzzyAI::Pitch() const {
    const Bike& bike = *player->physics->bike;
    return AngleOf(Vector2(bike.frontWheel->position() - bike.rearWheel->position()));
}
