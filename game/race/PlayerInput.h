#pragma once

#include "engine/input/ActionSet.h"

/// The keys and controller parts that drive the player's racer. The player can change them; what he binds by
/// Listen is saved at once, and the next run begins with it.
class PlayerInput : public Engine::ActionSet {
    using Key = Engine::Key;
    using Part = Engine::ControllerPart;

public:
    Engine::Action throttle{*this, "Throttle", {Key::X, Key::W, Key::Up, Part::SouthButton}};
    Engine::Action brake{*this, "Brake", {Key::C, Key::S, Key::Down, Part::WestButton, Part::Back}};
    Engine::Action leanLeft{*this, "Lean Left", {Key::A, Key::Left, Part::LeftStickLeft, Part::PadLeft}};
    Engine::Action leanRight{*this, "Lean Right", {Key::D, Key::Right, Part::LeftStickRight, Part::PadRight}};
    Engine::AxisAction lean{leanLeft, leanRight};
    Engine::Action scrub{*this, "Scrub", {}};  // without effect, as the next but two
    Engine::Action restart{*this, "Restart", {Key::R, Key::Delete, Part::NorthButton}};
    Engine::Action pause{*this, "Pause", {Key::Escape, Key::Backspace, Part::Command, Part::Menu}};
    Engine::Action rocket{*this, "Rocket", {Key::E}};

    PlayerInput();

    void SaveBindings() const;
    /// Forgets what was saved. Ask for the service anew: it has the bindings above.
    static void ClearBindings();
};
