#include "game/physics/ParticleWheel.h"

#include "game/physics/Torque.h"

#include <numbers>

namespace VerletPhysics {
namespace {

constexpr double centerWeight = 0.5;
constexpr double stokeStiffness = 560;
constexpr double rimDamp = 1;

}  // namespace

void ParticleWheel::Init(const Vector2d& position, double wheelWeight, double wheelRadius) {
    radius = wheelRadius;
    center = &AddParticle(position, centerWeight);
    const double rimWeight = wheelWeight - centerWeight < 0 ? 0.1 : wheelWeight - centerWeight;

    for (int i = 0; i < numStokes; ++i) {
        const double angle = 2 * std::numbers::pi * i / numStokes;
        const Vector2d arm = radius * Vector2d(std::cos(angle), std::sin(angle));
        stokes[i] = &AddParticle(position + arm, rimWeight / numStokes);
        throttlingForces[i] = &AddForce<Torque>(*stokes[i], *center);
    }
    for (int i = 0; i < numStokes; ++i) {
        spokes.emplace_back(*center, *stokes[i], stokeStiffness);
        rimLinks.emplace_back(*stokes[i], *stokes[(i + 1) % numStokes], rimDamp);
        crossLinks.emplace_back(*stokes[i], *stokes[(i + 2) % numStokes], rimDamp);
    }
    SetCoordinateFrameDefines(center, stokes[0]);
}

void ParticleWheel::SetThrottleParticle(Particle& particle) {
    throttleParticle = &particle;
    for (int i = 0; i < numStokes; ++i) throttleSprings[i] = &Add<ConstraintSpring>(*stokes[i], particle, 0);
}

void ParticleWheel::SetThrottleAmount(double amount) {
    throttleAmount = chaindrive ? amount : 0;
    const double magnitude = amount * static_cast<double>(chaindrive ? 0.4f : 0.53f);
    for (Torque* torque : throttlingForces) torque->magnitude = magnitude;
}

void ParticleWheel::Reset() {
    SetThrottleAmount(0);
    brakeAmount = angularVelocity = 0;
    velocity = {};
}

void ParticleWheel::ApplyForces() {
    PhysicsObject::ApplyForces();
    if (throttleParticle) {
        const bool drives = std::abs(throttleAmount) > 0.01;
        const bool brakes = std::abs(brakeAmount) > 0.01;
        for (ConstraintSpring* spring : throttleSprings) spring->isActive = drives || brakes;
        if (drives)
            DriveBySprings();
        else if (brakes)
            Brake();
    }
    SetThrottleAmount(0);
    brakeAmount = 0;
}

void ParticleWheel::DriveBySprings() {
    const Vector2d toCenter = center->position - throttleParticle->position;
    const double distance = toCenter.length();
    for (int i = 0; i < numStokes; ++i) {
        const Vector2d arm = stokes[i]->position - throttleParticle->position;
        const double side = arm.x * toCenter.y - arm.y * toCenter.x;
        throttleSprings[i]->restLength = distance * (side < 0 ? 0.5 : 2);
        throttleSprings[i]->stiffness = side * (side * (throttleAmount / 380));
    }
}

// The springs resist any turning of the rim relative to the frame.
void ParticleWheel::Brake() {
    for (int i = 0; i < numStokes; ++i) {
        throttleSprings[i]->restLength = (stokes[i]->position - throttleParticle->position).length();
        throttleSprings[i]->stiffness = std::abs(brakeAmount) * 1.5;
    }
}

// Each link waits for the one before. They go faster when the positions that they hand on stay in registers.
void ParticleWheel::SatisfyConstraints(double dt) {
    Vector2d hub = center->position;
    Vector2d last = stokes[0]->position;
    spokes[0].Satisfy(hub, last, dt);
    for (int i = 1; i < numStokes; ++i) {
        Vector2d next = stokes[i]->position;
        rimLinks[i - 1].Satisfy(last, next, dt);
        stokes[i - 1]->position = last;
        if (i == numStokes - 1) rimLinks[i].Satisfy(next, stokes[0]->position, dt);
        spokes[i].Satisfy(hub, next, dt);
        last = next;
    }
    stokes[numStokes - 1]->position = last;
    center->position = hub;
    for (ConstraintStickDamper& link : crossLinks) link.ConstraintStickDamper::Satisfy(dt);
    PhysicsObject::SatisfyConstraints(dt);
}

void ParticleWheel::Integrate(double dt) {
    const Vector2d centerMotion = center->motion();
    for (size_t i = particles().size(); i-- > 0;) {
        Particle& particle = *particles()[i];
        particle.oldPosition += (particle.motion() - centerMotion) * rollingResistance;
        particle.Integrate(dt * dt, damp);
    }
}

}  // namespace VerletPhysics
