/*
 * Sets the opacity from the distance to the main camera and, if asked, turns the object along the
 * line of sight. Without a main camera everything stays as it was.
 */
#include "game/graphics/Billboard.h"

#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "engine/math/Quaternion.h"

using namespace Engine;

ENGINE_TYPE(Billboard)

void Billboard::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    Transform& transform = object().transform;
    // This points from the camera to the object, so the object looks away from the viewer, not at
    // him.
    const Vector3 away = transform.position() - camera->object().transform.position();
    object().FindOrAdd<CanvasGroup>().alpha = alphaAtDistance.Evaluate(glm::length(away));
    if (aimTowardsCamera) transform.SetRotation(LookRotation(away, worldUp));
}
