/*
 * Turns a wheel by Verlet integration of an angle: its spin is the difference between angle and
 * oldAngle, not a stored speed. Torque and brake are set before a step; ApplyForces turns the
 * brake into torque and passes the reaction to the drive stick, Integrate moves the angle, and
 * AfterPhysicsStep clears the inputs. Without a drive stick neither brake torque nor reaction is
 * worked out, though a set torque still turns the wheel.
 */
#include "game/physics/Wheel.h"

#include "game/physics/ConstraintStick.h"

#include <algorithm>
#include <cassert>
#include <numbers>

namespace VerletPhysics {
namespace {

constexpr double twoPi = 2 * std::numbers::pi;
constexpr double timeToFullStop = 4;

}  // namespace

void Wheel::Init(const Vector2d& position, double wheelWeight, double wheelRadius, double inertiaFactor) {
    radius = wheelRadius;
    center = &AddParticle(position, wheelWeight);
    center->name = name;
    originParticle = center;
    // This needs both the radius and the centre particle, so it comes last.
    SetWeight(wheelWeight, inertiaFactor);
}

void Wheel::SetWeight(double wheelWeight, double inertiaFactor) {
    center->SetWeight(wheelWeight);
    // A radius of 0.5, a weight of 4 and a factor of 1 give 1.
    inertia = radius * (radius * wheelWeight) * inertiaFactor;
}

void Wheel::SetTorque(double amount) {
    torque = amount;
    isThrottling = amount > 0.001 || amount < -0.001;
}

void Wheel::SetBrake(double amount) {
    brake = amount;
    isBraking = amount > 0.001 || amount < -0.001;
}

void Wheel::Reset() {
    fullStoppingForTime = angle = oldAngle = torque = brake = angularVelocity = 0;
    velocity = {};
    permaBrake = isThrottling = false;
}

void Wheel::ApplyForces() {
    if (driveStick) {
        // The brake goes first because it changes the torque whose reaction ApplyTorque hands to
        // the stick.
        ApplyBrake();
        ApplyTorque();
    }
    PhysicsObject::ApplyForces();
}

// Brakes in proportion to the wheel's spin relative to what carries it.
void Wheel::ApplyBrake() {
    if (brake == 0) {
        prevBrakeTorque = 0;
        return;
    }
    const Particle& p0 = *driveStick->particle0;
    const Particle& p1 = *driveStick->particle1;
    assert(driveStick->currentLength > 0 && "it is measured in a step, so the first one is without a brake");
    // This is the stick turned clockwise by a quarter turn. For a stick of length 2 along x whose
    // far end moves up by 0.02, the normal is (0, -1) and the stick's spin 0.01, positive
    // counter-clockwise like the angle.
    const Vector2d across(p1.position.y - p0.position.y, p0.position.x - p1.position.x);
    const Vector2d normal = across.Divide(across.length());
    const double stickSpin = (p0.motion().Dot(normal) - p1.motion().Dot(normal)) / driveStick->currentLength;
    const double spin = angle - oldAngle;
    double brakeTorque = brake * (inertia * (spin - stickSpin));
    // The torque must swing from beyond 50 on one side to beyond 50 on the other. After -60, a
    // torque of 80 is cut to 8 and the spin to a tenth. As 8 is what gets remembered, the next
    // call does not cut again.
    if ((brakeTorque > 50 && prevBrakeTorque < -50) || (brakeTorque < -50 && prevBrakeTorque > 50)) {
        // A strong brake would make the wheel jerk to and fro.
        oldAngle = angle - spin * 0.1;
        brakeTorque *= 0.1;
    }
    prevBrakeTorque = brakeTorque;
    torque -= brakeTorque;
}

void Wheel::ApplyTorque() {
    const Vector2d way = driveStick->particle1->position - driveStick->particle0->position;
    const double reaction = reactiveTorqueFactor * torque;
    // The two opposite forces turn the stick against the wheel. With a stick of (2, 0), a torque
    // of 100 and a factor of 0.2, particle1 gets (0, -10) and particle0 (0, 10).
    const Vector2d force = Vector2d(way.y * reaction, -(way.x * reaction)).Divide(way.lengthSquared());
    driveStick->particle1->ApplyForce(force);
    driveStick->particle0->ApplyForce(-force);
}

void Wheel::Integrate(double dt) {
    PhysicsObject::Integrate(dt);
    const double previousAngle = angle;
    angle = angle + ((angle - oldAngle) * angDamp + torque / inertia * dt * dt);
    oldAngle = previousAngle;

    // A wheel that the brake holds nearly still is pulled back to where it stood, harder the longer it is
    // held.
    if (brake > 0 && std::abs(angle - previousAngle) < 0.01) {
        fullStoppingForTime = std::min(fullStoppingForTime + dt, timeToFullStop);
        // Held for 1 second, the wheel is pulled back by a quarter of the way; from 4 seconds on,
        // by all of it.
        const double share = fullStoppingForTime * (1 / timeToFullStop);
        angle = angle + (previousFrameAngle - angle) * share;
        oldAngle = previousAngle + share * (previousFrameAngle - angle);
    } else {
        fullStoppingForTime = 0;
    }

    // All three angles shift by the same turn, so the spin and the distance to the last step's
    // angle survive. An angle of 6.30 after 6.28 becomes about 0.017 after -0.003, still a spin of
    // 0.02.
    const double wrap = angle > twoPi ? -twoPi : angle < -twoPi ? twoPi : 0;
    if (wrap != 0) {
        angle += wrap;
        oldAngle += wrap;
        previousFrameAngle += wrap;
    }
}

void Wheel::UpdateTransform() {
    PhysicsObject::UpdateTransform();
    turn = angle;
    oldTurn = previousFrameAngle;
}

void Wheel::AfterPhysicsStep(double dt) {
    PhysicsObject::AfterPhysicsStep(dt);
    torque = 0;
    if (!permaBrake) brake = 0;
    // The flags fall even when permaBrake keeps the brake itself.
    isThrottling = isBraking = false;
    previousFrameAngle = angle;
}

}  // namespace VerletPhysics
