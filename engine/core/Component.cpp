/*
 * Takes a component through creation, showing, hiding and removal, and hands its routines to the
 * FrameLoop. UpdateShown compares what should be with isShown and calls a hook only on a
 * difference, so repeated calls do no harm. The flags are set before the hooks, so that a hook
 * that calls back in finds the new state.
 */
#include "engine/core/Component.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

#include <algorithm>

namespace Engine {

void Component::Create() {
    if (isCreated) return;
    isCreated = true;
    FrameLoop::Call(*this, &Component::OnCreate);
    Application::Current().loop.Register(*this);
}

void Component::UpdateShown() {
    const bool shouldShow = isCreated && !isBeingRemoved && isActive();
    if (shouldShow == isShown) return;
    isShown = shouldShow;
    // Disabling the component alone leaves its routines running; an inactive object or a removal
    // ends them.
    if (!owner->active || isBeingRemoved) Application::Current().loop.EndRoutines(*this, !isBeingRemoved);
    FrameLoop::Call(*this, isShown ? &Component::OnShow : &Component::OnHide);
}

void Component::RunRemovalHooks() {
    if (isBeingRemoved) return;
    isBeingRemoved = true;
    UpdateShown();
    // Needed for a component that was already hidden, where UpdateShown returns early.
    Application::Current().loop.EndRoutines(*this, false);
    FrameLoop::Call(*this, &Component::OnRemove);
}

void Component::SetEnabled(bool isEnabled) {
    enabled = isEnabled;
    UpdateShown();
}

bool Component::isActive() const {
    return enabled && owner && owner->active;
}

RunningRoutine Component::StartRoutine(Routine routine) {
    if (!owner || !owner->active || isBeingRemoved) {
        Log::Error("A routine was not started because its object is inactive: " + (owner ? owner->name : ""));
        return {};
    }
    const auto coroutine = std::exchange(routine.handle, {});
    const auto state = Application::Current().loop.Begin(coroutine, *this, true);
    coroutine.promise().state = state.get();
    state->Resume();
    return RunningRoutine(state);
}

void Component::StopRoutines() {
    Application::Current().loop.EndRoutines(*this, true);
}

void Component::RemoveNow() {
    if (isBeingRemoved) return;
    RunRemovalHooks();
    EndReferences();
    auto& siblings = owner->ownComponents;
    // Searched only after the hooks, which may have changed the list. Moving the pointer into
    // loop.removed keeps this object alive while the call returns.
    const auto self = std::find_if(siblings.begin(), siblings.end(),
                                   [this](const auto& component) { return component.get() == this; });
    Application::Current().loop.removed.push_back(std::move(*self));
    siblings.erase(self);
}

}  // namespace Engine
