/*
 * Tests the wheel's particles on the way from its centre instead of from their old places. If none
 * hits and stickToGroundForce is positive, the wheel is drawn towards ground close below.
 * HasContact and contactAngle work from lastCollision, which stays as it was until the next hit.
 */
#include "game/physics/ConstraintCollisionParticleWheel.h"

#include "game/physics/ParticleWheel.h"
#include "game/physics/WheelContact.h"

#include <ranges>

namespace VerletPhysics {

ConstraintCollisionParticleWheel::ConstraintCollisionParticleWheel(ParticleWheel& wheel,
                                                                   const ICollisionStructure& structure,
                                                                   double elasticity, double friction)
    : ConstraintCollisionObject(wheel, structure, elasticity, friction),
      wheelCenter(wheel.center),
      radius(wheel.radius) {}

bool ConstraintCollisionParticleWheel::HasContact(float margin) const {
    return HasWheelContact(wheelCenter->position, radius, lastCollision, margin);
}

float ConstraintCollisionParticleWheel::contactAngle() const {
    return WheelContactAngle(wheelCenter->position, lastCollision);
}

const IntersectionResult* ConstraintCollisionParticleWheel::CheckCollisionsAndRespond(double dt) {
    bool hit = false;
    // From the last to the first: what is hit last is where the wheel counts as standing.
    for (const auto& particle : physicsObject->particles() | std::views::reverse)
        if (particle.get() != wheelCenter) hit |= CollideParticle(wheelCenter->position, *particle, dt);
    if (hit) return &lastCollision;
    if (stickToGroundForce > 0) StickToGround(dt);
    return nullptr;  // being pulled is no contact
}

void ConstraintCollisionParticleWheel::StickToGround(double dt) {
    const Vector2d center = wheelCenter->position;
    const double reach = 1.05 * radius;
    // A local result, so that looking for ground leaves lastCollision alone.
    IntersectionResult result;
    // Not over an edge: there must be ground ahead.
    if (!collisionStructure->IntersectSegment({center.x + 1, center.y}, {center.x + 3, center.y - 4}, result))
        return;
    if (!collisionStructure->IntersectSegment(center, {center.x, center.y - reach}, result)) return;
    const double height = reach * result.t;
    // The height is a divisor below.
    if (height == 0) return;
    // With a radius of 1 and ground 1.03 below, the centre sinks by 0.08 times force and dt. At a
    // height under 0.95 the sign turns and the wheel is raised.
    wheelCenter->position +=
        (result.intersectionPoint - center) * (stickToGroundForce * dt * (height - 0.95 * radius) / height);
}

}  // namespace VerletPhysics
