#pragma once

#include "game/simulation/Replay.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

/// The runs of riders whom only the server knows, for each level that comes with the game; `./tool ghosts`
/// makes them. The first one leads the world's board, on the best bike there is. The second one comes in
/// behind the ghosts of the career, as the fifth racer. The others race in versus when no player is there,
/// the fastest first: one who is a little too fast for a player of middling skill, one who is not, and what
/// both ride before.
namespace RivalRuns {

constexpr size_t leader = 0, follower = 1, firstOfVersus = 2;

using Runs = std::vector<std::shared_ptr<Replay>>;

/// Its file in assets/data.
std::filesystem::path FileOf(const std::string& levelId);
std::string Write(const Runs& runs);
Runs Read(std::string_view file);

}  // namespace RivalRuns
