#include "game/physics/ParticleWheel.h"

#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintSpring.h"
#include "game/physics/Torque.h"

#include <numbers>

namespace VerletPhysics {
namespace {

constexpr int reinforcement = 2;  // each rim particle is also linked to the one this many places on
constexpr double centerWeight = 0.5;
constexpr double stokeStiffness = 560;
constexpr double rimDamp = 1;

}  // namespace

void ParticleWheel::Init(const Vector2d& position, double wheelWeight, double wheelRadius) {
    radius = wheelRadius;
    center = &AddParticle(position, centerWeight);
    const double rimWeight = wheelWeight - centerWeight < 0 ? 0.1 : wheelWeight - centerWeight;

    const auto link = [this](int from, int to) {
        Add<ConstraintStickDamper>(*stokes[from], *stokes[to], rimDamp);
    };
    for (int i = 0; i < numStokes; ++i) {
        const double angle = 2 * std::numbers::pi * i / numStokes;
        const Vector2d arm = radius * Vector2d(std::cos(angle), std::sin(angle));
        stokes[i] = &AddParticle(position + arm, rimWeight / numStokes);
        if (i > 0) link(i - 1, i);
        if (i == numStokes - 1) link(i, 0);
        Add<ConstraintSpring>(*center, *stokes[i], stokeStiffness);
        throttlingForces[i] = &AddForce<Torque>(*stokes[i], *center);
    }
    for (int i = 0; i < numStokes; ++i) link(i, (i + reinforcement) % numStokes);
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

void ParticleWheel::Integrate(double dt) {
    const Vector2d centerMotion = center->motion();
    for (size_t i = particles().size(); i-- > 0;) {
        Particle& particle = *particles()[i];
        particle.oldPosition += (particle.motion() - centerMotion) * rollingResistance;
    }
    PhysicsObject::Integrate(dt);
}

}  // namespace VerletPhysics
