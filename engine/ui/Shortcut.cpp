/*
 * Clicks the button on the same object once one of its bindings was pressed and all of them are
 * let go; OnShow starts the waiting time and forgets an earlier press.
 */
#include "engine/ui/Shortcut.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Shortcut)

std::vector<Binding> Shortcut::bindings() const {
    std::vector<Binding> all(keys.begin(), keys.end());
    all.insert(all.end(), parts.begin(), parts.end());
    return all;
}

void Shortcut::OnShow() {
    shownTime = Application::Current().clock.unscaledTime;
    isPressed = false;
}

void Shortcut::OnFrame() {
    const bool isNew = Application::Current().clock.unscaledTime < shownTime + EventSystem::secondsToReady;
    const auto isHeld = [](const Binding& binding) { return binding.value() >= Controllers::heldFrom; };
    const std::vector<Binding> all = bindings();
    isPressed |= !isNew && std::ranges::any_of(all, &Binding::wentDown);
    auto& button = *object().Find<Button>();
    // A press is dropped as soon as the button cannot be reached, even while the key is still
    // held, so letting go later clicks nothing.
    isPressed &= !Service<EventSystem>().isOff() && button.isInReach();
    if (!isPressed || std::ranges::any_of(all, isHeld)) return;
    isPressed = false;
    button.OnClick({});
}

}  // namespace Engine
