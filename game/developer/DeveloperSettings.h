#pragma once

/// The settings of all parts of the game that only developers see.
namespace DeveloperSettings {

void Open();

}  // namespace DeveloperSettings
