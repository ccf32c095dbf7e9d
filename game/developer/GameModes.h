#pragma once

#include "engine/core/Promise.h"
#include "game/levels/LevelData.h"

#include <string>
#include <vector>

/// Races that developers start by the name of their mode.
namespace GameModes {

struct Mode {
    const char* name;
    Engine::Promise<> (*start)(LevelData level);
};
/// The usual one first.
const std::vector<Mode>& all();

/// Rejected when there is no such mode. An empty name stands for the usual one.
Engine::Promise<> Start(const std::string& name, LevelData level);

}  // namespace GameModes
