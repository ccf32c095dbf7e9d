#pragma once

#include "game/levels/LevelData.h"
#include "game/levels/LevelEnvironmentType.h"

#include <string>

class GameMode;

/// A level and where it lies.
struct RaceLevel {
    LevelData data;
    LevelEnvironmentType environment = LevelEnvironmentType::Quarry;

    /// Makes a track from a seed, and puts it into one of the environments.
    static RaceLevel Generate(int seed);
    /// Takes a level's file, or the seed of a generated one. Raises an Engine::FormatError or a
    /// std::filesystem::filesystem_error.
    static RaceLevel Find(const std::string& fileOrSeed);
};

/// Starts a race by the name of its mode, "TestMode" for one; none when there is no such mode.
GameMode* StartGameMode(const std::string& name, RaceLevel level);
