#pragma once

union SDL_Event;

namespace Engine {

/// Hands over what the player does on the real keyboard, mouse, touch screen and controllers to Keys,
/// Touches, DroppedFiles and Controllers.
namespace Devices {

/// Looks out for game controllers from now on.
void Connect();
void Handle(const SDL_Event& event);

bool hasTouchScreen();

}  // namespace Devices
}  // namespace Engine
