#pragma once

#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

/// What the player presses for an action: a key, or a part of any game controller.
struct Binding {
    Binding(Key key) : source(key) {}
    Binding(ControllerPart part) : source(part) {}

    std::variant<Key, ControllerPart> source;

    float value() const;    ///< how far it is pressed, from 0 to 1
    bool wentDown() const;  ///< in this frame, also when it was let go at once

    /// The device and what is pressed on it: "Keyboard: X", "Controller: LeftStickUp".
    std::string ToText() const;
    /// None for a text that stands for no binding.
    static std::optional<Binding> Parse(std::string_view text);

    bool operator==(const Binding&) const = default;
};

}  // namespace Engine
