/*
 * Holds particles, constraints and forces together and carries them through a step. A step sets
 * the accelerations, adds the forces, then alternates Integrate and constraint solving in
 * substeps, and finally derives place and turn from two chosen particles. Adding or removing
 * particles and constraints raises hasChanged, which tells the system that its plan is out of
 * date.
 */
#include "game/physics/PhysicsObject.h"

#include "engine/math/Portable.h"
#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintSpringDamped.h"

#include <numbers>

namespace VerletPhysics {

// Members are destroyed in reverse order of declaration, so forces and constraints go before the
// particles they may point at.
PhysicsObject::~PhysicsObject() = default;

// Each particle has its own allocation, so the returned reference stays valid when the list grows.
// The weight is summed here because it may be read before the centre of mass is.
Particle& PhysicsObject::AddParticle(const Particle& particle) {
    ownParticles.push_back(std::make_unique<Particle>(particle));
    isCenterOfMassDirty = hasChanged = true;
    totalWeight = 0;
    for (const auto& each : ownParticles) totalWeight += each->weight;
    return *ownParticles.back();
}

void PhysicsObject::AddConstraint(std::unique_ptr<IConstraint> constraint) {
    const bool isPrecise = dynamic_cast<IConstraintPrecise*>(constraint.get());
    // Ordinary constraints go in just before the precise ones at the end: adding c to a, b, P
    // gives a, b, c, P.
    const auto end = ownConstraints.end() - (isPrecise ? 0 : preciseCount);
    ownConstraints.insert(end, std::move(constraint));
    preciseCount += isPrecise;
    hasChanged = true;
}

std::unique_ptr<IConstraint> PhysicsObject::RemoveConstraint(const IConstraint& constraint) {
    for (auto it = ownConstraints.begin(); it != ownConstraints.end(); ++it) {
        if (it->get() != &constraint) continue;
        auto removed = std::move(*it);
        ownConstraints.erase(it);
        hasChanged = true;
        // The count has to fall too, or later ordinary constraints would be inserted too far
        // forward. The caller now owns the constraint, so it is still alive for this cast.
        preciseCount -= dynamic_cast<const IConstraintPrecise*>(&constraint) != nullptr;
        return removed;
    }
    return nullptr;
}

void PhysicsObject::RemoveForce(const IForce& force) {
    std::erase_if(ownForces, [&](const auto& each) { return each.get() == &force; });
}

// Repeated calls multiply up: 2 and then 3 make 6. Springs held inside another constraint, such as
// the spokes of a wheel, are not reached.
void PhysicsObject::MultiplyConstraintStiffness(double factor) {
    for (const auto& constraint : ownConstraints)
        if (auto* spring = dynamic_cast<ConstraintSpring*>(constraint.get())) spring->stiffness *= factor;
}

void PhysicsObject::MultiplyConstraintDamping(double factor) {
    for (const auto& constraint : ownConstraints) {
        if (auto* damper = dynamic_cast<ConstraintDamper*>(constraint.get())) damper->stiffness *= factor;
        if (auto* spring = dynamic_cast<ConstraintSpringDamped*>(constraint.get())) spring->damping *= factor;
    }
}

void PhysicsObject::SetCoordinateFrameDefines(Particle* origin, Particle* orientation) {
    originParticle = origin;
    orientationParticle = orientation;
    // Takes the present place at once, so that the first step measures its velocity from here and
    // not from the origin.
    UpdateTransform();
}

// Worked out when read after AddParticle or Integrate. A read between Integrate and the
// constraints would keep a centre that they then move, so read it after the substeps.
Vector2d PhysicsObject::centerOfMass() {
    if (isCenterOfMassDirty) {
        cachedCenterOfMass = {};
        totalWeight = 0;
        for (const auto& particle : ownParticles) {
            cachedCenterOfMass += particle->position * particle->weight;
            totalWeight += particle->weight;
        }
        cachedCenterOfMass = cachedCenterOfMass.Divide(totalWeight);
        isCenterOfMassDirty = false;
    }
    return cachedCenterOfMass;
}

void PhysicsObject::BeforePhysicsStep(double dt) {
    for (const auto& constraint : ownConstraints) constraint->BeforePhysicsStep(dt);
}

void PhysicsObject::SetAccelerationOnAllParticles(const Vector2d& acceleration) {
    // Overwrites what was there, so it has to come before the forces, which add to it.
    for (const auto& particle : ownParticles) particle->acceleration = acceleration;
}

void PhysicsObject::ApplyForces() {
    for (const auto& force : ownForces) {
        force->Apply();
        if (force->applyOnce) force->Reset();
    }
}

void PhysicsObject::Integrate(double dt) {
    for (const auto& particle : ownParticles) particle->Integrate(dt * dt, damp);
    isCenterOfMassDirty = true;
}

void PhysicsObject::SatisfyConstraints(double dt) {
    for (const auto& constraint : ownConstraints)
        if (constraint->isActive) constraint->Satisfy(dt);
}

// Call it once per step: a second call makes old and new place equal, and the velocity zero.
void PhysicsObject::UpdateTransform() {
    if (!originParticle) return;
    oldPlace = place;
    oldTurn = turn;
    place = originParticle->position;
    if (!orientationParticle) return;

    const Vector2d line = orientationParticle->position - originParticle->position;
    // The angle jumps at half a turn. From 3.1 to -3.1 the old turn becomes about -3.183, which
    // leaves a small turn of 0.083.
    turn = Engine::Atan2(line.y, line.x);
    // The difference of both is the way turned in the step, never a whole turn more.
    if (turn - oldTurn < -std::numbers::pi)
        oldTurn -= 2 * std::numbers::pi;
    else if (turn - oldTurn > std::numbers::pi)
        oldTurn += 2 * std::numbers::pi;
}

void PhysicsObject::AfterPhysicsStep(double dt) {
    velocity = (place - oldPlace).Divide(dt);
    angularVelocity = (turn - oldTurn) / dt;
}

void PhysicsObject::Update(double dt) {
    constexpr double maximumTimeStep = 0.001;
    SetAccelerationOnAllParticles(gravity);
    ApplyForces();
    // A dt of 0.0025 runs as 0.001, 0.001 and 0.0005; the forces were applied once for all three.
    for (; dt > maximumTimeStep; dt -= maximumTimeStep) {
        Integrate(maximumTimeStep);
        SatisfyConstraints(maximumTimeStep);
    }
    Integrate(dt);
    SatisfyConstraints(dt);
    UpdateTransform();
}

}  // namespace VerletPhysics
