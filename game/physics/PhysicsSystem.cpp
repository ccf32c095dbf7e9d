#include "game/physics/PhysicsSystem.h"

#include <algorithm>
#include <cmath>

namespace VerletPhysics {

bool PhysicsSystem::RemovePhysicsObject(const PhysicsObject& object) {
    return std::erase_if(objects, [&](const auto& each) { return each.get() == &object; }) > 0;
}

void PhysicsSystem::SetGravity(const Vector2d& gravity) {
    ownGravity = gravity;
    for (const auto& object : objects) object->gravity = gravity;
}

void PhysicsSystem::UpdatePhysics(double /*tpf*/) {
    if (isPaused) return;
    constexpr double step = maximumTimeStep * substeps;

    for (const auto& object : objects) {
        object->BeforePhysicsStep(step);
        object->SetAccelerationOnAllParticles(object->gravity);
    }
    for (const auto& object : objects) object->ApplyForces();

    const bool solves = !noContraintSatisfactionThisFrame;
    noContraintSatisfactionThisFrame = false;
    for (int i = 0; i < substeps; ++i) {
        for (const auto& object : objects) {
            object->Integrate(maximumTimeStep);
            if (solves) object->SatisfyConstraints(maximumTimeStep);
        }
    }

    weight = 0;
    centerOfMass = {};
    for (const auto& object : objects) {
        object->UpdateTransform();
        object->AfterPhysicsStep(step);
        const Vector2d center = object->centerOfMass();  // reading it brings the weight up to date
        centerOfMass += center * object->weight();
        weight += object->weight();
    }
    centerOfMass = centerOfMass.Divide(weight);
}

void PhysicsSystem::SaveInitialState() {
    initialParticleState.clear();
    for (const auto& object : objects) {
        auto& saved = initialParticleState.emplace_back();
        for (const auto& particle : object->particles()) saved.emplace_back().Copy(*particle);
    }
}

void PhysicsSystem::ResetToInitialState(const Vector2d& atPosition) {
    for (size_t i = 0; i < std::min(objects.size(), initialParticleState.size()); ++i) {
        const auto& particles = objects[i]->particles();
        const auto& saved = initialParticleState[i];
        for (size_t j = 0; j < std::min(particles.size(), saved.size()); ++j) {
            particles[j]->Copy(saved[j]);
            particles[j]->Shift(atPosition);
        }
    }
    noContraintSatisfactionThisFrame = true;
}

void PhysicsSystem::SetRotation(const Vector2d& around, double angleRadians) {
    const double sine = std::sin(angleRadians);
    const double cosine = std::cos(angleRadians);
    for (const auto& object : objects) {
        for (const auto& particle : object->particles()) {
            const Vector2d arm = particle->position - around;
            const Vector2d turned(arm.x * cosine - arm.y * sine + around.x,
                                  arm.x * sine + arm.y * cosine + around.y);
            particle->oldPosition += turned - particle->position;
            particle->position = turned;
        }
    }
    noContraintSatisfactionThisFrame = true;
}

void PhysicsSystem::SatisfyConstraints() {
    for (const auto& object : objects) {
        object->Integrate(maximumTimeStep);
        object->SatisfyConstraints(maximumTimeStep);
    }
}

}  // namespace VerletPhysics
