#pragma once

#include "engine/core/Promise.h"
#include "game/levels/LevelData.h"

#include <string>

/// Levels as developers ask for them.
namespace LevelFinder {

/// Makes a track from a seed, and puts it into one of the environments.
LevelData Generate(int seed);
/// Takes the seed of a generated level, the id of one in the catalogue, or a level's file.
Engine::Promise<LevelData> Find(Engine::Component& listener, std::string what);

}  // namespace LevelFinder
