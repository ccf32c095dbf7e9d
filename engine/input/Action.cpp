/*
 * Combines the bindings of an action: the one that is pressed furthest gives its value.
 */
#include "engine/input/Action.h"

#include "engine/core/Application.h"
#include "engine/input/ActionSet.h"

#include <algorithm>
#include <utility>

namespace Engine {

Action::Action(ActionSet& set, std::string actionName, std::vector<Binding> defaultBindings)
    : name(std::move(actionName)), bindings(std::move(defaultBindings)) {
    set.actions.push_back(this);
}

float Action::value() const {
    float most = 0;
    for (const Binding& binding : bindings) most = std::max(most, binding.value());
    return most;
}

bool Action::isPressed() const {
    return value() >= Controllers::heldFrom || std::ranges::any_of(bindings, &Binding::wentDown);
}

// The half step leaves room for rounding: one step after pressTime passes, two steps after it do
// not.
bool Action::isNewInStep() const {
    return Application::Current().clock.stepTime - pressTime < 1.5 * Clock::fixedStep;
}

}  // namespace Engine
