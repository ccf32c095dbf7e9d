#pragma once

#include "engine/draw/Image.h"
#include "engine/math/Rect.h"

#include <string>

namespace Engine {

/// What the player looks at. Without a window nothing is drawn until somebody asks for a picture.
namespace Screen {

/// Opens the window: from now on every frame is shown in it, its keys and its pointer reach the game, closing
/// it ends the program, and minimising it pauses the program. Raises std::runtime_error when there is no
/// display.
void Open(const std::string& title);

/// The size in pixels; without a window 1280 x 720.
int width();
int height();
/// All of it.
Rect area();
float dotsPerInch();
/// Else the player is busy with another window. Without one of its own the program always has it.
bool hasFocus();
/// The part, in pixels, that nothing covers: no notch and no rounded corner.
Rect safeArea();

/// Whether the device may switch the screen off when nobody touches it.
void SetCanSleep(bool canSleep);

/// Draws the scenes as they stand now and returns what the player would see.
Image Capture();

}  // namespace Screen
}  // namespace Engine
