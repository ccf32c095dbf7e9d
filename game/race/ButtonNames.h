#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/data/Localisation.h"
#include "engine/input/Binding.h"

#include <string>
#include <vector>

/// What signs call the keys of a keyboard and the buttons of a controller.
namespace ButtonNames {

/// "UP", "A"
std::string Of(const Engine::Binding& binding);
/// The one of several that the player finds first on the device that he used last; empty when none is there.
std::string Of(const std::vector<Engine::Binding>& bindings);
/// Whether it is on that device. Who used the touch screen last may have a keyboard.
bool IsAtHand(const Engine::Binding& binding);

/// For texts: what the player presses for {[THROTTLE]}, {[BRAKE]}, {[BACK]}, {[FORWARD]}, {[RESTART]} and
/// {[PAUSE]}.
Engine::Localisation::Parameters All();

}  // namespace ButtonNames

/// Names them in the LocalisedText beside it, whatever the player takes into his hands; in a plain Text only
/// what he presses for an action.
class ButtonSign : public Engine::Component {
public:
    std::string action;  ///< its name in PlayerInput

    void OnShow() override { OnFrame(); }
    void OnFrame() override;

    ENGINE_DESCRIBE(ButtonSign, (Engine::Component), action)

private:
    Engine::Localisation::Parameters shown;
};
