/*
 * Gives all bodies of the bike the same velocity and random spin, and notes whether it has since
 * touched anything but an obstacle.
 */
#include "game/graphics/RagdollBike.h"

#include "engine/core/Application.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/graphics/TrackParticles.h"

using namespace Engine;

ENGINE_TYPE(RagdollBike)

void RagdollBike::OnTouch(const RigidBody::Touch& touch) {
    // Before the throw a touch neither counts nor raises dust.
    if (!hasCrashed) return;
    if (!touch.other || touch.other->layer != Layers::Obstacle) hasContact = true;
    Ragdoll::OnTouch(touch);
}

void RagdollBike::ThrowBike(const Vector3& bikeVelocity) {
    Random& random = Application::Current().random;
    const float spinX = random.Float(-5, 5);
    const float spinY = random.Float(-5, 5);
    for (const auto& body : bodies) {
        body->velocity = bikeVelocity;
        body->angularVelocity = {spinX, spinY, 0};
    }
    // Cleared at each throw, so that contacts of an earlier one do not count.
    hasContact = false;
    hasCrashed = true;
}
