/*
 * Turns bindings into the words that signs show, and keeps signs up to date. A binding is looked
 * up as a key or a controller part and then translated; where an action has several, those on the
 * device in use are ranked and the best one is named. ButtonSign asks anew in each frame, so it
 * follows a change of bindings or device without being told.
 */
#include "game/race/ButtonNames.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/PerEnumerator.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/race/PlayerInput.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(ButtonSign)

namespace {

using enum ControllerPart;

// The letters are those of most makers. Directions have words, as arrows have.
constexpr PerEnumerator<ControllerPart, std::string_view> buttons{
    {SouthButton, "A"},         {EastButton, "B"},    {WestButton, "X"},        {NorthButton, "Y"},
    {Back, "SELECT"},           {Command, "HOME"},    {Menu, "START"},          {LeftStick, "L3"},
    {RightStick, "R3"},         {LeftShoulder, "LB"}, {RightShoulder, "RB"},    {PadUp, "Up"},
    {PadDown, "Down"},          {PadLeft, "Left"},    {PadRight, "Right"},      {LeftStickLeft, "Left"},
    {LeftStickRight, "Right"},  {LeftStickUp, "Up"},  {LeftStickDown, "Down"},  {RightStickLeft, "Left"},
    {RightStickRight, "Right"}, {RightStickUp, "Up"}, {RightStickDown, "Down"}, {LeftTrigger, "LT"},
    {RightTrigger, "RT"}};

// Arrows speak for themselves, and the maker's button is often the system's.
int RankOf(const Binding& binding) {
    const Key* key = std::get_if<Key>(&binding.source);
    // Counts on the arrows standing together in Key, from Left to Down.
    if (key && *key >= Key::Left && *key <= Key::Down) return 0;
    return binding == Command ? 2 : 1;
}

}  // namespace

// Most keys are called alike everywhere.
std::string ButtonNames::Of(const Binding& binding) {
    const Key* key = std::get_if<Key>(&binding.source);
    const std::string name(key ? NameOf(*key) : buttons[std::get<ControllerPart>(binding.source)]);
    // An empty translation means that there is no special word, and the plain name stands.
    const std::string word = Localisation::Text("HUD/Key/" + name);
    return word.empty() ? name : word;
}

std::string ButtonNames::Of(const std::vector<Binding>& bindings) {
    std::vector<Binding> atHand;
    std::ranges::copy_if(bindings, std::back_inserter(atHand), IsAtHand);
    // Among equals min_element takes the first, so the order of the bindings decides: W and Space
    // give W, but W and Up give Up.
    return atHand.empty() ? "" : Of(*std::ranges::min_element(atHand, {}, RankOf));
}

bool ButtonNames::IsAtHand(const Binding& binding) {
    // Compares two yes-or-no answers, so a key is at hand with every device but the controller.
    return std::holds_alternative<ControllerPart>(binding.source) == (Devices::inUse() == Device::Controller);
}

Localisation::Parameters ButtonNames::All() {
    const PlayerInput& input = Service<PlayerInput>();
    return {{"THROTTLE", Of(input.throttle.bindings)}, {"BRAKE", Of(input.brake.bindings)},
            {"BACK", Of(input.leanLeft.bindings)},     {"FORWARD", Of(input.leanRight.bindings)},
            {"RESTART", Of(input.restart.bindings)},   {"PAUSE", Of(input.pause.bindings)}};
}

void ButtonSign::OnFrame() {
    if (!action.empty()) {
        object().Find<Text>()->text = ButtonNames::Of(Service<PlayerInput>().Find(action).bindings);
        return;
    }
    Localisation::Parameters names = ButtonNames::All();
    // The parameters are set only when a name has changed; the path for a single action above
    // writes its text each time.
    if (names == shown) return;
    shown = std::move(names);
    for (const auto& [what, name] : shown) object().Find<LocalisedText>()->SetParameter(what, name);
}
