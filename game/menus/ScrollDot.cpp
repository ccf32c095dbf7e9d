/*
 * Grows or shrinks a dot at a steady pace, tweenTime being the whole way from 0 to 1, and switches
 * it off at 0.
 */
#include "game/menus/ScrollDot.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"

using namespace Engine;

ENGINE_TYPE(ScrollDot)

void ScrollDot::OnFrame() {
    const auto time = static_cast<float>(Application::Current().clock.steadyFrameTime);
    currentTween = MoveTowards(currentTween, tweenTarget, tweenTime > 0 ? time / tweenTime : 1);
    dot->SetActive(currentTween > 0);
    dot->transform.SetLocalScale(Vector3(currentTween));
}
