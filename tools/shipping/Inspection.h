#pragma once

#include <filesystem>

/// Looks for all that must not be wrong with a level that comes with the game, and prints what it finds. The
/// list of it stands in the .cpp: whoever learns of another fault that a track can have adds it there.
bool Passes(const std::filesystem::path& level);
