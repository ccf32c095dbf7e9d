#pragma once

#include <boost/describe/enum.hpp>

namespace Engine {

/// A button of a game controller, or one direction of its sticks and triggers. The four large buttons are
/// named by their place, since each maker prints something else on them.
enum class ControllerPart {
    SouthButton,
    EastButton,
    WestButton,
    NorthButton,
    Back,
    Command,  ///< the one with the maker's mark
    Menu,
    LeftStick,  ///< pressing the stick itself
    RightStick,
    LeftShoulder,
    RightShoulder,
    PadUp,
    PadDown,
    PadLeft,
    PadRight,
    LeftStickLeft,
    LeftStickRight,
    LeftStickUp,
    LeftStickDown,
    RightStickLeft,
    RightStickRight,
    RightStickUp,
    RightStickDown,
    LeftTrigger,
    RightTrigger
};
BOOST_DESCRIBE_ENUM(ControllerPart, SouthButton, EastButton, WestButton, NorthButton, Back, Command, Menu,
                    LeftStick, RightStick, LeftShoulder, RightShoulder, PadUp, PadDown, PadLeft, PadRight,
                    LeftStickLeft, LeftStickRight, LeftStickUp, LeftStickDown, RightStickLeft,
                    RightStickRight, RightStickUp, RightStickDown, LeftTrigger, RightTrigger)

/// All game controllers together as they stand in this frame; they come and go as the player likes.
namespace Controllers {

/// The value from which on a part counts as held.
inline constexpr float heldFrom = 0.5f;

/// How far a part is pressed or moved on the controller where it is most, from 0 to 1.
float value(ControllerPart part);
/// Whether the part began to be held in this frame, also when it was let go at once.
bool wentDown(ControllerPart part);
/// Whether the player has lost the controller that he holds, in this frame: it was unplugged, or is empty.
bool hasGone();

// What the player does, from the devices or in his place. It counts from the next frame's input on.
void Move(ControllerPart part, float value, int controller = 0);
/// Lets go of everything on a controller that is gone.
void Remove(int controller = 0);

}  // namespace Controllers
}  // namespace Engine
