#pragma once

#include "game/levels/LevelData.h"
#include "game/levels/LevelMeta.h"

#include <filesystem>
#include <string>
#include <vector>

/// A level that comes with the game.
struct ShippedTrack {
    std::filesystem::path file;  ///< of its data
    LevelData level;
    LevelMeta meta;
    int zone = 0, number = 0;  ///< its place in the career; 0 for those that the server publishes

    explicit ShippedTrack(const std::filesystem::path& file);

    bool isOfCareer() const { return zone > 0; }
    bool isBoss() const { return number == 13; }
};

/// What is wrong with a track, one line for each fault.
using Faults = std::vector<std::string>;
