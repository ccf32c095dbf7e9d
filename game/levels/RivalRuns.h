#pragma once

#include "game/simulation/Replay.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

/// The best runs of those who race in versus when no player is there, two for each level that comes with the
/// game: one that is a little too fast for a player of middling skill, and one that is not. `./tool ghosts`
/// makes them.
namespace RivalRuns {

using Runs = std::vector<std::shared_ptr<Replay>>;

/// Its file in assets/data.
std::filesystem::path FileOf(const std::string& levelId);
std::string Write(const Runs& runs);
Runs Read(std::string_view file);

}  // namespace RivalRuns
