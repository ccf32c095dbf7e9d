#pragma once

#include "engine/core/Promise.h"
#include "game/levels/LevelData.h"

#include <string>

/// Races as developers ask for them.
namespace GameModes {

/// Makes a track from a seed, and puts it into one of the environments.
LevelData GenerateLevel(int seed);
/// Takes the seed of a generated level, the id of one in the catalogue, or a level's file.
Engine::Promise<LevelData> FindLevel(Engine::Component& listener, std::string what);

/// Starts a race by the name of its mode, "TestMode" for one. Rejected when there is no such mode.
Engine::Promise<> Start(const std::string& name, LevelData level);

}  // namespace GameModes
