#pragma once

#include "engine/math/Rect.h"

union SDL_Event;

namespace Engine {

/// What the player holds in his hands. The mouse belongs to the keyboard.
enum class Device { Keyboard, Controller, TouchScreen };

/// Hands over what the player does on the real keyboard, mouse, touch screen and controllers to Keys,
/// Touches, DroppedFiles and Controllers.
namespace Devices {

/// Looks out for game controllers from now on.
void Connect();
void Handle(const SDL_Event& event);

bool hasTouchScreen();
/// What he used last: signs name its buttons.
Device inUse();
/// For those who hear of it.
void NoteUse(Device device);
/// He has lost it. Until he uses something else, that is what every player has.
void ForgetUse();

/// The player types at a place of the screen, in pixels from its lower left corner: where the system has a
/// keyboard on the screen, it comes.
void BeginTyping(const Rect& place);
void EndTyping();

}  // namespace Devices
}  // namespace Engine
