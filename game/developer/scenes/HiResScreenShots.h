#pragma once

#include "engine/core/Promise.h"

#include <string>

/// Takes square photos of what the player has in his garage, without the garage: whatever is free stays
/// transparent.
namespace HiResScreenShots {

enum class Subject { Bike, Rider };

/// From one of three sides, counted from 0, so many pixels wide. Resolved with the name of the new file in
/// the player's folder; rejected when no screen shows the stage of the menus.
Engine::Promise<std::string> TakePhoto(Subject subject, int side, int resolution);

}  // namespace HiResScreenShots
