/*
 * Builds a soft wheel from a hub and 14 rim particles and turns throttle and brake into torques
 * and spring settings. Init lays out particles, torques and constraints and has to come first;
 * SetThrottleParticle may then tie the rim to the frame. The caller gives throttle and brake
 * before a step, ApplyForces settles the brake springs from them for the whole step and clears
 * them, and Integrate runs in each substep.
 */
#include "game/physics/ParticleWheel.h"

#include "engine/math/Portable.h"
#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintSpring.h"
#include "game/physics/Torque.h"

#include <numbers>

namespace VerletPhysics {
namespace {

constexpr int reinforcement = 2;  // each rim particle is also linked to the one this many places on
constexpr double centerWeight = 0.5;
constexpr double spokeStiffness = 560;
constexpr double rimDamp = 1;

// The spokes and the links around the rim, taken in turn. Each of them waits for the one before; that takes
// less time when the places that they hand on stay in registers.
class WheelRing : public IConstraint {
public:
    explicit WheelRing(const ParticleWheel& wheel) : wheel(&wheel), hub(wheel.center), rim(wheel.rim) {
        for (int i = 0; i < count; ++i) {
            spokes.emplace_back(*hub, *rim[i], spokeStiffness);
            links.emplace_back(*rim[i], *rim[(i + 1) % count], rimDamp);
        }
    }

    // The order is spoke 0, link 0, spoke 1, link 1 and so on, but at the end links 12 and 13 both
    // come before spoke 13. Another order gives other positions, as each solve starts from what
    // the last one left.
    void Satisfy(double dt) override {
        Vector2d center = hub->position;
        Vector2d last = rim[0]->position;
        spokes[0].Satisfy(center, last, dt);
        for (int i = 1; i < count; ++i) {
            Vector2d next = rim[i]->position;
            links[i - 1].Satisfy(last, next, dt);
            rim[i - 1]->position = last;
            // The closing link works on rim[0] in memory, which is up to date because the first
            // round wrote it back.
            if (i == count - 1) links[i].Satisfy(next, rim[0]->position, dt);
            spokes[i].Satisfy(center, next, dt);
            last = next;
        }
        rim[count - 1]->position = last;
        hub->position = center;
    }

    Involved involved() const override { return {{}, wheel}; }

private:
    static constexpr int count = ParticleWheel::numSpokes;
    const ParticleWheel* wheel;
    Particle* hub;
    std::array<Particle*, count> rim;
    std::vector<ConstraintSpring> spokes;
    std::vector<ConstraintStickDamper> links;  ///< from each rim particle to the next one
};

}  // namespace

/// Springs from the rim to a particle of the frame.
class ParticleWheel::Brake : public IConstraint {
public:
    // The rim particle goes first, since DriveBySprings and HoldRim read it back as particle0.
    Brake(const ParticleWheel& wheel, Particle& frame) : wheel(&wheel), frame(&frame) {
        for (Particle* particle : wheel.rim) springs.emplace_back(*particle, frame, 0);
    }

    void Satisfy(double dt) override {
        for (ConstraintSpring& spring : springs) spring.ConstraintSpring::Satisfy(dt);
    }
    Involved involved() const override { return {{frame}, wheel}; }

    const ParticleWheel* wheel;
    Particle* frame;
    std::vector<ConstraintSpring> springs;
};

void ParticleWheel::Init(const Vector2d& position, double wheelWeight, double wheelRadius) {
    radius = wheelRadius;
    center = &AddParticle(position, centerWeight);
    // A wheel lighter than its hub still gets a rim: a weight of 0.3 leaves 0.1, shared by the 14
    // particles.
    const double rimWeight = wheelWeight - centerWeight < 0 ? 0.1 : wheelWeight - centerWeight;

    for (int i = 0; i < numSpokes; ++i) {
        const double angle = 2 * std::numbers::pi * i / numSpokes;
        const Vector2d arm = radius * Vector2d(Engine::Cos(angle), Engine::Sin(angle));
        rim[i] = &AddParticle(position + arm, rimWeight / numSpokes);
        throttlingForces[i] = &AddForce<Torque>(*rim[i], *center);
    }
    // The ring copies the pointers to hub and rim when it is made, so both must be filled in by
    // now.
    Add<WheelRing>(*this);
    for (int i = 0; i < numSpokes; ++i)
        Add<ConstraintStickDamper>(*rim[i], *rim[(i + reinforcement) % numSpokes], rimDamp);
    SetCoordinateFrameDefines(center, rim[0]);
}

void ParticleWheel::SetThrottleParticle(Particle& particle) {
    brake = &Add<Brake>(*this, particle);
}

void ParticleWheel::SetThrottleAmount(double amount) {
    throttleAmount = chaindrive ? amount : 0;
    // The factors are single precision values widened to double; writing 0.4 instead of 0.4f would
    // change the results slightly.
    const double magnitude = amount * static_cast<double>(chaindrive ? 0.4f : 0.53f);
    for (Torque* torque : throttlingForces) torque->magnitude = magnitude;
}

void ParticleWheel::Reset() {
    SetThrottleAmount(0);
    brakeAmount = angularVelocity = 0;
    velocity = {};
}

bool ParticleWheel::isFolded() const {
    Vector2d middle;
    for (const Particle* particle : rim) middle += particle->position.Divide(numSpokes);
    return (middle - center->position).length() > radius / 2;
}

void ParticleWheel::ApplyForces() {
    PhysicsObject::ApplyForces();
    if (brake) {
        // Throttle wins over brake. SetBrake scales by 0.001, so an amount of 8 is ignored and 20
        // takes hold. Switching the brake on or off makes the system plan its substeps anew.
        brake->isActive = true;
        if (std::abs(throttleAmount) > 0.01)
            DriveBySprings();
        else if (std::abs(brakeAmount) > 0.01)
            HoldRim();
        else
            brake->isActive = false;
    }
    SetThrottleAmount(0);
    brakeAmount = 0;
}

void ParticleWheel::DriveBySprings() {
    const Vector2d frame = brake->frame->position;
    const Vector2d toCenter = center->position - frame;
    const double distance = toCenter.length();
    // The side of the line from frame to centre decides between pull and push. With the frame at
    // (0, 0), the centre at (2, 0) and a throttle of 95, a rim particle at (2, 1) has side -2,
    // rest length 1 and stiffness 1; the one at (2, -1) gets rest length 4, and the wheel turns
    // counter-clockwise.
    for (ConstraintSpring& spring : brake->springs) {
        const Vector2d arm = spring.particle0->position - frame;
        const double side = arm.x * toCenter.y - arm.y * toCenter.x;
        spring.restLength = distance * (side < 0 ? 0.5 : 2);
        spring.stiffness = side * (side * (throttleAmount / 380));
    }
}

// The springs resist any turning of the rim relative to the frame.
void ParticleWheel::HoldRim() {
    for (ConstraintSpring& spring : brake->springs) {
        // Lengths are taken anew in each braked step, so the springs resist the turning since that
        // step began, not earlier turning.
        spring.restLength = (spring.particle0->position - brake->frame->position).length();
        spring.stiffness = std::abs(brakeAmount) * 1.5;
    }
}

void ParticleWheel::Integrate(double dt) {
    // Read before the loop, because integrating the centre changes its motion while the rim still
    // has to be compared with the old one. A rim motion of 3 beside a centre motion of 1 becomes 2
    // at a resistance of 0.5.
    const Vector2d centerMotion = center->motion();
    for (const auto& particle : particles()) {
        particle->oldPosition += (particle->motion() - centerMotion) * rollingResistance;
        particle->Integrate(dt * dt, damp);
    }
}

}  // namespace VerletPhysics
