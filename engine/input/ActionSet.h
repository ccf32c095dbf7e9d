#pragma once

#include "engine/core/Component.h"
#include "engine/input/Action.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Actions whose bindings the player can change. Derive from it and list the actions with their defaults:
///
///     struct DoorInput : ActionSet {
///         Action open{*this, "Open", {Key::O, ControllerPart::SouthButton}};
///         Action close{*this, "Close", {Key::C}};
///     };
class ActionSet : public Component {
public:
    /// A new binding takes the place of the oldest when its action has that many.
    static constexpr size_t mostBindings = 4;

    std::vector<Action*> actions;  ///< in the order in which the class lists them
    Action& Find(std::string_view name) const;

    /// Whether a binding that was found while listening may be used at all; without it all may.
    std::function<bool(const Binding&)> accepts;
    std::function<void(Action&, const Binding&)> onAdded;
    /// Gets the reason, too.
    std::function<void(Action&, const Binding&, std::string_view)> onRefused;

    /// Waits for the next key or controller part that goes down, and binds it to the action. One that is
    /// refused, or that the set uses already, leaves it waiting. Only one action listens at a time.
    void Listen(Action& action);
    void StopListening() { listening = nullptr; }
    bool isListening() const { return listening; }
    bool isListeningFor(const Action& action) const { return listening == &action; }

    /// What has been pressed up to now, this frame included, is new to no step any more: it was meant for
    /// somebody else.
    void ForgetPresses();

    /// All bindings as a text, for keeping.
    std::string ToText() const;
    /// Takes bindings from such a text. Actions that it lacks keep theirs; what it has and this program does
    /// not know is left out.
    void Load(std::string_view text);

    void OnFrame() override;

private:
    void Offer(const Binding& found);

    Action* listening = nullptr;
    uint64_t listeningSince = 0;  ///< a frame
    uint64_t forgottenFrame = 0;
};

}  // namespace Engine
