/*
 * Drives a body after a joint and keeps a flag for its touches. Init must come before OnRestart
 * and UpdatePosition, which read the joint that it stores.
 */
#include "game/graphics/RiderCollision.h"

#include "engine/bodies/BodyWorld.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(RiderCollision)

void RiderCollision::OnCreate() {
    for (int layer = 0; layer < 32; ++layer)
        Service<BodyWorld>().SetColliding(Layers::Feeler, layer, layer == Layers::Obstacle);
    rigidBody->onTouch.Add(*this, [this](const RigidBody::Touch&) { isCollided = true; });
    rigidBody->onTouchEnd.Add(*this, [this](const RigidBody::Touch&) {
        // Otherwise the flag stays up until OnRestart or its owner clears it.
        if (collisionCanExit) isCollided = false;
    });
}

void RiderCollision::Init(SceneObject& level) {
    // Read before SetParent puts another object in its place.
    joint = object().parent();
    object().SetParent(&level, true);
}

void RiderCollision::OnRestart() {
    // Set at once; UpdatePosition would get it there only with the next step.
    object().transform.SetPosition(joint->transform.position());
    isCollided = false;
}

void RiderCollision::UpdatePosition(const Vector2& velocity) {
    // Loose things that he hits fly off a little faster than he rides.
    rigidBody->MoveTo(joint->transform.position(), joint->transform.rotation(), Vector3(velocity * 1.25f, 0));
}
