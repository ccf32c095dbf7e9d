#pragma once

#include "engine/core/Promise.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelEnvironmentType.h"

#include <string>

class GameMode;

/// A level and where it lies.
struct RaceLevel {
    LevelData data;
    LevelEnvironmentType environment = LevelEnvironmentType::Quarry;
    std::string variation = "default";  ///< of the environment

    /// Makes a track from a seed, and puts it into one of the environments.
    static RaceLevel Generate(int seed);
    /// Takes the seed of a generated level, the id of one in the catalogue, or a level's file.
    static Engine::Promise<RaceLevel> Find(Engine::Component& listener, std::string what);
};

/// Starts a race by the name of its mode, "TestMode" for one; none when there is no such mode.
GameMode* StartGameMode(const std::string& name, RaceLevel level);
