/*
 * Steps several physics objects together, in 17 substeps that run from a prepared list of tasks.
 * UpdatePhysics first gives gravity and forces to all objects, then has MakePlan rebuild the list
 * if objects or active constraints have changed, runs it once per substep, and at the end updates
 * transforms, velocities and the common centre of mass. Copying, resetting and rotating work
 * directly on the particles between steps. A reset or rotation lets the next step pass without
 * constraints.
 */
#include "game/physics/PhysicsSystem.h"

#include "engine/math/Portable.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace VerletPhysics {
namespace {

// A particle may be visited twice, when it is named and also belongs to the object. The functions
// passed in must bear that; raising a maximum or setting a depth does.
template <class Function>
void ForEachParticle(const IConstraint::Involved& involved, Function function) {
    for (Particle* particle : involved.particles)
        if (particle) function(*particle);
    if (involved.object)
        for (const auto& particle : involved.object->particles()) function(*particle);
}

}  // namespace

bool PhysicsSystem::RemovePhysicsObject(const PhysicsObject& object) {
    // The tasks hold bare pointers into the objects, so the plan goes before the object does. An
    // empty plan counts as out of date.
    plan.clear();
    return std::erase_if(objects, [&](const auto& each) { return each.get() == &object; }) > 0;
}

void PhysicsSystem::SetGravity(const Vector2d& gravity) {
    ownGravity = gravity;
    for (const auto& object : objects) object->gravity = gravity;
}

bool PhysicsSystem::isPlanCurrent() const {
    if (plan.empty()) return false;
    for (const auto& object : objects) {
        if (object->hasChanged) return false;
        for (const auto& constraint : object->constraints())
            if (constraint->isActive != constraint->isPlanned) return false;
    }
    return true;
}

// Every task comes as early as those allow that it shares a particle with.
void PhysicsSystem::MakePlan() {
    plan.clear();
    for (const auto& object : objects)
        for (const auto& particle : object->particles()) particle->depth = 0;

    int deepest = 0;
    int lastAlone = 0;  // the last task that shares all particles with all others
    int lastContact = 0;
    const auto add = [&](PhysicsObject& object, IConstraint* constraint,
                         const IConstraint::Involved& involved) {
        // The first slot must be filled before the others, as the next line looks at that slot
        // alone.
        assert(involved.particles[0] || !(involved.particles[1] || involved.particles[2]));
        const bool isAlone = !involved.object && !involved.particles[0];
        // Contacts call back, and who is called may switch on others: they keep their order.
        const bool isContact = dynamic_cast<IConstraintPrecise*>(constraint);
        // A task that names nothing is taken to touch everything: it goes below all earlier tasks,
        // and lastAlone keeps all later ones below it.
        int depth = isAlone ? deepest : std::max(lastAlone, isContact ? lastContact : 0);
        ForEachParticle(involved, [&](const Particle& particle) { depth = std::max(depth, particle.depth); });
        ++depth;
        ForEachParticle(involved, [&](Particle& particle) { particle.depth = depth; });
        deepest = std::max(deepest, depth);
        if (isAlone) lastAlone = depth;
        if (isContact) lastContact = depth;
        plan.push_back({depth, static_cast<int>(plan.size()), &object, constraint});
    };
    for (const auto& object : objects) {
        add(*object, nullptr, {{}, object.get()});
        for (const auto& constraint : object->constraints()) {
            // Precise constraints are planned even while inactive, because a contact may switch
            // them on during the step. Other constraints switched on then wait for the next plan.
            constraint->isPlanned = constraint->isActive;
            if (constraint->isActive || dynamic_cast<IConstraintPrecise*>(constraint.get()))
                add(*object, constraint.get(), constraint->involved());
        }
        object->hasChanged = false;
    }
    // The order numbers are all different, so the result is fully determined although the sort is
    // not stable.
    std::ranges::sort(plan, {}, [](const Task& task) { return std::pair(task.depth, task.order); });
}

void PhysicsSystem::UpdatePhysics(double /*tpf*/) {
    if (isPaused) return;
    constexpr double step = maximumTimeStep * substeps;

    // All accelerations are set before any force is applied. A force may act on a particle of
    // another object, and setting that object's gravity later would wipe it out.
    for (const auto& object : objects) {
        object->BeforePhysicsStep(step);
        object->SetAccelerationOnAllParticles(object->gravity);
    }
    for (const auto& object : objects) object->ApplyForces();

    if (noConstraintSatisfactionThisFrame) {
        noConstraintSatisfactionThisFrame = false;
        for (int i = 0; i < substeps; ++i)
            for (const auto& object : objects) object->Integrate(maximumTimeStep);
    } else {
        // Has to follow ApplyForces, where a wheel switches its brake on or off.
        if (!isPlanCurrent()) MakePlan();
        for (int i = 0; i < substeps; ++i) {
            for (const Task& task : plan) {
                if (!task.constraint)
                    task.object->Integrate(maximumTimeStep);
                else if (task.constraint->isActive)
                    task.constraint->Satisfy(maximumTimeStep);
            }
        }
        // A contact calls back in the middle of it. Who hears that may switch constraints on and off.
        assert(std::ranges::none_of(objects, [](const auto& object) { return object->hasChanged; }) &&
               "nothing joins or leaves an object during a step");
    }

    weight = 0;
    centerOfMass = {};
    // UpdateTransform has to come first, as AfterPhysicsStep divides the way between the old and
    // new transform by the full step of 1/60 s.
    for (const auto& object : objects) {
        object->UpdateTransform();
        object->AfterPhysicsStep(step);
        const Vector2d center = object->centerOfMass();  // reading it brings the weight up to date
        centerOfMass += center * object->weight();
        weight += object->weight();
    }
    centerOfMass = centerOfMass.Divide(weight);
}

PhysicsSystem::ParticleState PhysicsSystem::CopyParticles() const {
    ParticleState state;
    for (const auto& object : objects) {
        auto& saved = state.emplace_back();
        for (const auto& particle : object->particles()) saved.emplace_back().Copy(*particle);
    }
    return state;
}

// Particles are matched by their place in the lists, so objects and particles must have been added
// in the same order. Names and smoothed positions stay as they are.
void PhysicsSystem::SetParticles(const ParticleState& state) {
    assert(state.size() == objects.size() && "it has to come from a system that is built alike");
    for (size_t i = 0; i < objects.size(); ++i) {
        const auto& particles = objects[i]->particles();
        assert(state[i].size() == particles.size());
        for (size_t j = 0; j < particles.size(); ++j) particles[j]->Copy(state[i][j]);
    }
}

void PhysicsSystem::ResetToInitialState(const Vector2d& atPosition) {
    SetParticles(initialParticleState);
    // The place is an offset to the saved positions: a particle saved at (1, 2) and reset to (10,
    // 0) lands at (11, 2). Its saved velocity stays.
    for (const auto& object : objects)
        for (const auto& particle : object->particles()) particle->Shift(atPosition);
    noConstraintSatisfactionThisFrame = true;
}

void PhysicsSystem::SetRotation(const Vector2d& around, double angleRadians) {
    const double sine = Engine::Sin(angleRadians);
    const double cosine = Engine::Cos(angleRadians);
    for (const auto& object : objects) {
        for (const auto& particle : object->particles()) {
            const Vector2d arm = particle->position - around;
            const Vector2d turned(arm.x * cosine - arm.y * sine + around.x,
                                  arm.x * sine + arm.y * cosine + around.y);
            // Must come before the position is replaced, since it needs the way the particle is
            // moved. Turning (1, 0) by a quarter about the origin gives (0, 1), and the old
            // position moves by the same (-1, 1), so the velocity is unchanged.
            particle->oldPosition += turned - particle->position;
            particle->position = turned;
        }
    }
    noConstraintSatisfactionThisFrame = true;
}

// Goes object by object without the plan. It applies no forces, so the accelerations left by the
// last step still act, and transforms and velocities are not updated.
void PhysicsSystem::SatisfyConstraints() {
    for (const auto& object : objects) {
        object->Integrate(maximumTimeStep);
        object->SatisfyConstraints(maximumTimeStep);
    }
}

}  // namespace VerletPhysics
