/*
 * Passes questions about a binding to Keys or Controllers, depending on which of the two it holds,
 * and writes it as text with a prefix for the device.
 */
#include "engine/input/Binding.h"

#include "engine/data/Enum.h"

namespace Engine {
namespace {

// ToText and Parse share these, and saved bindings contain them, so changing one makes older texts
// unreadable.
constexpr std::string_view keyboard = "Keyboard: ", controller = "Controller: ";

}  // namespace

float Binding::value() const {
    const Key* key = std::get_if<Key>(&source);
    return key ? Keys::isHeld(*key) : Controllers::value(std::get<ControllerPart>(source));
}

bool Binding::wentDown() const {
    const Key* key = std::get_if<Key>(&source);
    return key ? Keys::wentDown(*key) : Controllers::wentDown(std::get<ControllerPart>(source));
}

std::string Binding::ToText() const {
    const Key* key = std::get_if<Key>(&source);
    return key ? std::string(keyboard) + NameOf(*key)
               : std::string(controller) + NameOf(std::get<ControllerPart>(source));
}

std::optional<Binding> Binding::Parse(std::string_view text) {
    // "Keyboard: X" leaves "X" for ParseEnum, whose empty result becomes no binding.
    if (text.starts_with(keyboard)) return ParseEnum<Key>(text.substr(keyboard.size()));
    if (text.starts_with(controller)) return ParseEnum<ControllerPart>(text.substr(controller.size()));
    return std::nullopt;
}

}  // namespace Engine
