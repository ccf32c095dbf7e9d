/*
 * Keeps track of the finger that holds a control and eases how far it looks pressed. The pointer
 * calls set and clear the finger, and OnFrame moves the look after it. Button compares isPressed
 * before and after the base call, so it tells only of real changes, and asks canUse again at the
 * click, as that may have changed since the press.
 */
#include "engine/ui/Control.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/math/Ease.h"
#include "engine/math/Scalar.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Neighbour.h"
#include "engine/ui/Slab.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Control, Button)

namespace {

constexpr float pressTime = 0.06f;  // seconds
constexpr float releaseTime = 0.14f;

}  // namespace

bool Control::canUse() const {
    if (!isInteractable || !isEnabled()) return false;
    // An enabled group that ignores its parents is still asked itself, but nothing above it is.
    for (const SceneObject* place = &object(); place; place = place->parent()) {
        const CanvasGroup* group = place->Find<CanvasGroup>();
        if (!group || !group->isEnabled()) continue;
        if (!group->isInteractable) return false;
        if (group->ignoresParents) break;
    }
    return true;
}

bool Control::isInReach() const {
    // The graphic met may lie deeper inside the control, so the nearest Control at or above it is
    // compared.
    const Graphic* met = EventSystem::Find(placeOnScreen().centre());
    return met && met->object().FindInParents<Control>() == this;
}

Rect Control::placeOnScreen() const {
    return PlaceOnScreen(object());
}

bool Control::isSun() const {
    const Slab* slab = object().FindInChildren<Slab>();
    return slab && slab->look == Slab::Look::Go;
}

void Control::NoteUse() const {
    Service<EventSystem>().onUse(*this);
}

void Control::OnFrame() {
    const float time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    if (isPressed()) {
        // With frames of 0.02 s it is down after three and back up after seven.
        pressShown = MoveTowards(pressShown, 1, time / pressTime);
        released = 0;
    } else if (released < 1) {
        released = std::min(released + time / releaseTime, 1.f);
        pressShown = 1 - Apply(Ease::BackOut, released);
    }
}

void Control::OnHide() {
    finger = -1;
    pressShown = 0;
    released = 1;
}

void Control::OnPointerDown(const PointerEvent& event) {
    if (!isPressed() && canUse()) finger = event.finger;
}

void Control::OnPointerUp(const PointerEvent& event) {
    // The lift of a second finger does not free what the first one holds.
    if (finger == event.finger) finger = -1;
}

void Button::OnPointerDown(const PointerEvent& event) {
    const bool wasPressed = isPressed();
    Control::OnPointerDown(event);
    if (!wasPressed && isPressed()) onPointerDown();
}

void Button::OnPointerUp(const PointerEvent& event) {
    const bool wasPressed = isPressed();
    Control::OnPointerUp(event);
    if (wasPressed && !isPressed()) onPointerUp();
}

void Button::OnClick(const PointerEvent&) {
    if (!canUse() || onClick.isEmpty()) return;
    onClick();
    NoteUse();
}

}  // namespace Engine
