#include "game/physics/ConstraintCollisionObject.h"

#include "game/physics/Line.h"
#include "game/physics/PhysicsObject.h"

namespace VerletPhysics {
namespace {

// What presses a particle onto the surface when friction is worked out, whatever the system's gravity.
constexpr Vector2d fakeGravity(0, -9.82);

}  // namespace

void ConstraintCollisionObject::BeforePhysicsStep(double dt) {
    timeSinceContact = isInContact ? 0 : timeSinceContact + dt;
    isInContact = false;
    precalculatedFriction = friction * materialFrictionFactor;
}

void ConstraintCollisionObject::Satisfy(double dt) {
    const IntersectionResult* contact = CheckCollisionsAndRespond(dt);
    if (!contact) return;
    isInContact = true;
    if (const auto callback = callOnCollision) callback(*contact);  // a copy: it may replace itself
}

const IntersectionResult* ConstraintCollisionObject::CheckCollisionsAndRespond(double dt) {
    bool hit = false;
    for (const auto& particle : physicsObject->particles())
        hit |= CollideParticle(particle->oldPosition, *particle, dt);
    return hit ? &lastCollision : nullptr;
}

const IntersectionResult* ConstraintCollisionParticles::CheckCollisionsAndRespond(double dt) {
    bool hit = false;
    for (Particle* particle : particles) hit |= CollideParticle(particle->oldPosition, *particle, dt);
    return hit ? &lastCollision : nullptr;
}

void ConstraintCollisionObject::RespondHard(Particle& particle, double dt) {
    lastCollision.Set(result);
    const Vector2d normal = result.normal;
    const Vector2d motion = particle.motion();
    const Vector2d inwards = normal * motion.Dot(normal);
    Vector2d sideways = motion - inwards;

    // Friction grows with the weight on the surface and with the force of the impact; what nearly rests is
    // held.
    const double sidewaysSquared = sideways.lengthSquared();
    const double grip = precalculatedFriction * (sidewaysSquared < 5 * (dt * dt) ? 1.5 : 1);
    const double load =
        particle.weight * (-0.3 * fakeGravity.Dot(normal)) + inwards.length() * particle.weight;
    const double budget = grip * load * dt;
    if (budget > 0) {
        const double speed = std::sqrt(sidewaysSquared);
        sideways = budget < speed ? sideways * ((speed - budget) / speed) : Vector2d::zero;
    }

    // Puts the particle just outside of the surface.
    if (result.collisionPrimitive &&
        result.collisionPrimitive->IntersectSegment(particle.position + normal, particle.position, result))
        particle.position += result.normal * (1.001 - result.t);
    else
        particle.position = particle.oldPosition - elasticity * inwards;
    particle.oldPosition = particle.position + elasticity * inwards - sideways;
}

}  // namespace VerletPhysics
