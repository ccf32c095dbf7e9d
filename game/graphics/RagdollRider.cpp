/*
 * Throws the bodies off with the rider's velocity plus a random part of their own, and finds their
 * common centre of mass.
 */
#include "game/graphics/RagdollRider.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/graphics/TrackParticles.h"

using namespace Engine;

ENGINE_TYPE(RagdollRider)

void RagdollRider::ThrowRider(const Vector3& riderVelocity) {
    // A speed of 100 gives a range of 10; 20, or any speed backwards, gives 7.
    const Vector3 range(std::max(0.1f * riderVelocity.x, 7.0f), std::max(0.1f * riderVelocity.y, 7.0f), 3);
    Random& random = Application::Current().random;
    for (const auto& body : bodies)
        for (int axis = 0; axis < 3; ++axis)
            body->velocity[axis] = riderVelocity[axis] + random.Float(-range[axis], range[axis]);
}

Vector3 RagdollRider::centerOfMass() const {
    Vector3 sum(0);
    float mass = 0;
    for (const auto& body : bodies) {
        sum += body->object().transform.position() * body->mass;
        mass += body->mass;
    }
    // Needs at least one body that has mass.
    return sum / mass;
}
