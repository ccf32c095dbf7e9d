/*
 * Throws a fresh ragdoll again and again: it clears its children, builds the ragdoll, gives each
 * body the same velocity and waits.
 */
#include "game/showroom/TumblingRider.h"

#include "engine/bodies/RigidBody.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(TumblingRider)

Routine TumblingRider::FallAgain() {
    while (true) {
        object().RemoveChildren();
        ragdoll->Instantiate(&object()).ForEach<RigidBody>(
            [this](RigidBody& body) { body.velocity = velocity; });
        co_await Seconds(seconds);
    }
}
