/*
 * Holds a racer at the start by two means: pins on the wheel centres, which his throttle switches
 * off, and an arm that the physics can push. Setup hooks these constraints onto the wheels,
 * FixedTick releases the pins and turns the arm, Restart puts both back, and Reset takes them off
 * again. SetAngle keeps the visible hinge and the arm's constraint at one angle.
 */
#include "game/levels/StartGate.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Quaternion.h"
#include "game/physics/ConstraintPosition.h"
#include "game/physics/ConstraintStartGate.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>

#include <glm/trigonometric.hpp>

using namespace VerletPhysics;

namespace {

constexpr float dropSpeed = 300;  // degrees per second

}  // namespace

StartGate::StartGate(Engine::SceneObject& hinge) : hingeObject(hinge) {
    SetAngle(restAngle);
}

void StartGate::Setup(Engine::SceneObject& racer, bool isSolid) {
    racerObject = racer;
    racer.transform.SetLocalPosition({0, 0, hingeObject->transform.position().z});
    physics = racer.FindInChildren<PlayerPhysics>();
    if (!physics) return;

    Bike& bike = *physics->bike;
    SetFrontWheelStartConstraint(bike.frontWheel->position());
    if (!isSolid) return;
    const Vector2d foot = PhysicsScale::ToPhysics(Engine::Vector2(hingeObject->transform.position()));
    constexpr double length =
        static_cast<double>(armLength) * static_cast<double>(PhysicsScale::meters2Verlet);
    arm = &bike.frontWheel->Add<ConstraintStartGate>(
        foot, length, glm::radians(static_cast<double>(restAngle)), *bike.frontWheel, *bike.rearWheel);
}

void StartGate::Reset() {
    // Without physics the wheels and their constraints are gone too, so the pointers are cleared
    // below but not followed.
    if (physics) {
        Bike& bike = *physics->bike;
        if (frontPin) bike.frontWheel->RemoveConstraint(*frontPin);
        if (rearPin) bike.rearWheel->RemoveConstraint(*rearPin);
        if (arm) bike.frontWheel->RemoveConstraint(*arm);
    }
    frontPin = rearPin = nullptr;
    arm = nullptr;
    physics = nullptr;
    racerObject = nullptr;
}

// Needs physics. The older pin goes first, or two pins would pull one centre to different places.
void StartGate::SetFrontWheelStartConstraint(const Vector2d& position) {
    VerletPhysics::Wheel& wheel = *physics->bike->frontWheel;
    if (frontPin) wheel.RemoveConstraint(*frontPin);
    frontPin = &wheel.Add<ConstraintPosition>(position, *wheel.center);
}

void StartGate::SetRearWheelStartConstraint(const Vector2d& position) {
    ParticleWheel& wheel = *physics->bike->rearWheel;
    if (rearPin) wheel.RemoveConstraint(*rearPin);
    rearPin = &wheel.Add<ConstraintPosition>(position, *wheel.center);
}

// Pins are switched and not removed, so that Restart can hold the wheels at the same places again.
void StartGate::HoldWheels(bool isHeld) {
    for (ConstraintPosition* pin : {frontPin, rearPin})
        if (pin) pin->isActive = isHeld;
}

void StartGate::FixedTick() {
    if (!physics) arm = nullptr, frontPin = rearPin = nullptr;  // they went with the racer
    // In the first step after Restart the throttle is ignored, or one still pressed from the last
    // run would free the wheels.
    if (physics && physics->engine->throttling && !hasJustRestarted) HoldWheels(false);
    hasJustRestarted = false;

    // A wheel on the arm may have pushed it up since the last step.
    const float now = arm ? static_cast<float>(glm::degrees(arm->angle)) : armAngle;
    // The bound is 40 for a closed gate, so a lower arm jumps up at once, and 0 for an open one.
    // With a step of 0.01 s an open arm sinks by 3 degrees.
    SetAngle(std::max(now - dropSpeed * Engine::Clock::fixedStepFloat, open ? 0 : restAngle));
}

void StartGate::Restart() {
    HoldWheels(true);
    SetAngle(restAngle);
    open = false;
    hasJustRestarted = true;
}

void StartGate::SetAngle(float degrees) {
    armAngle = degrees;
    if (arm) arm->UpdateAngle(glm::radians(static_cast<double>(degrees)));
    // The arm points along the hinge's y axis, which a turn of 90 degrees lays flat backwards; 40
    // degrees above the ground thus take a turn of 50.
    hingeObject->transform.SetLocalRotation(Engine::AngleAxis(90 - degrees, {0, 0, 1}));
}

bool StartGate::isStuck() const {
    return physics && arm && arm->isStuck();
}
