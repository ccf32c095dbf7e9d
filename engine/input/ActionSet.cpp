/*
 * Finds, saves and loads the bindings of a set's actions, and binds new ones while the player is
 * asked for them. OnFrame stamps each action that went down with the time of the steps, which
 * Action::isNewInStep compares later. While an action is listening, OnFrame also hands presses to
 * Offer, which takes or refuses them.
 */
#include "engine/input/ActionSet.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Enum.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {
namespace {

using Texts = OrderedMap<std::string, std::vector<std::string>>;  ///< bindings by the action's name

}  // namespace

Action& ActionSet::Find(std::string_view name) const {
    const auto found = std::ranges::find(actions, name, &Action::name);
    if (found == actions.end()) throw std::out_of_range("There is no action " + std::string(name));
    return **found;
}

void ActionSet::Listen(Action& action) {
    listening = &action;
    listeningSince = Application::Current().clock.frame;
}

void ActionSet::ForgetPresses() {
    // OnFrame may still come in this frame and would stamp the same presses again.
    forgottenFrame = Application::Current().clock.frame;
    for (Action* action : actions) action->pressTime = -1;
}

std::string ActionSet::ToText() const {
    Texts texts;
    for (const Action* action : actions) {
        std::vector<std::string>& own = texts[action->name];
        for (const Binding& binding : action->bindings) own.push_back(binding.ToText());
    }
    return Json::Write(texts, Json::Dialect::Wire);
}

void ActionSet::Load(std::string_view text) {
    Texts texts;
    try {
        Json::Read(text, texts);
    } catch (const FormatError& error) {
        Log::Warning(std::string("The saved bindings cannot be read: ") + error.what());
        // Nothing has been changed yet, so all actions keep their bindings.
        return;
    }
    for (Action* action : actions) {
        const auto saved = texts.find(action->name);
        if (saved == texts.end()) continue;
        // An action that was saved with an empty list ends up with no bindings.
        action->bindings.clear();
        for (const std::string& binding : saved->second)
            if (const auto known = Binding::Parse(binding)) action->bindings.push_back(*known);
    }
}

void ActionSet::OnFrame() {
    const Clock& clock = Application::Current().clock;
    for (Action* action : actions)
        if (clock.frameTime > 0 && clock.frame != forgottenFrame &&
            std::ranges::any_of(action->bindings, &Binding::wentDown))
            action->pressTime = clock.stepTime;

    // The key that pressed a button for this is not the one to bind.
    if (listeningSince == clock.frame) return;
    // Listening is checked for each source because Offer ends it on success; after a refusal the
    // next press of the same frame gets its turn.
    const auto offerAll = [this](const auto& sources) {
        for (const Binding binding : sources)
            if (listening && binding.wentDown()) Offer(binding);
    };
    offerAll(ValuesOf<Key>());
    offerAll(ValuesOf<ControllerPart>());
}

void ActionSet::Offer(const Binding& found) {
    // Taken before StopListening clears the pointer.
    Action& action = *listening;
    const auto refuse = [&](std::string_view reason) {
        if (onRefused) onRefused(action, found, reason);
    };
    if (accepts && !accepts(found)) return refuse("it is not allowed");
    // The listening action is among them, so a binding that it already has is refused as well.
    for (const Action* other : actions)
        if (std::ranges::find(other->bindings, found) != other->bindings.end())
            return refuse("it is in use for " + other->name);

    // Ends before onAdded is called, so that the callback can listen for another action. The loop
    // then makes room even after a long list was loaded: of six bindings three go, and the new one
    // is the fourth.
    StopListening();
    while (action.bindings.size() >= mostBindings) action.bindings.erase(action.bindings.begin());
    action.bindings.push_back(found);
    if (onAdded) onAdded(action, found);
}

}  // namespace Engine
