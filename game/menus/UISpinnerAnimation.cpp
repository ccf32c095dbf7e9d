/*
 * Turns the object about its own z axis, a step further from its present rotation in each frame:
 * -360 degrees a second and a frame of 0.02 seconds make -7.2 degrees.
 */
#include "game/menus/UISpinnerAnimation.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"

using namespace Engine;

ENGINE_TYPE(UISpinnerAnimation)

void UISpinnerAnimation::OnFrame() {
    const double angle = speed * Application::Current().clock.steadyFrameTime;
    Transform& transform = object().transform;
    transform.SetLocalRotation(transform.localRotation() * AngleAxis(static_cast<float>(angle), {0, 0, 1}));
}
