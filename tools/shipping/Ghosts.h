#pragma once

#include <filesystem>

/// Lets computer drivers race on a level and stores their runs in its file, the fastest first. Of a level
/// that comes with the game it also renews the RivalRuns. Raises a std::exception that tells why there are
/// none.
void RecordGhosts(const std::filesystem::path& level);
