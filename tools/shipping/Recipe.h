#pragma once

#include "game/levels/LevelData.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/TrackGenerator.h"

#include <filesystem>
#include <string>
#include <vector>

/// What art/tracks.json or art/built.json tells of a level that comes with the game.
struct Recipe {
    std::string id, name;
    LevelEnvironmentType environment{};
    std::string variation = "default";  ///< the hour, see LevelMeta::environmentVariation
    int tier = 1;                       ///< see LevelMeta::targetBikeTier
    int laps = 1;
    int seed = 0;                                             ///< of the scenery, and of a generated track
    std::vector<TrackObstacle> obstacles;                     ///< of a lap; a track without any is generated
    float length = 0, difficulty = 0.5f, looseGround = 0.3f;  ///< see TrackGenerator::Settings

    ENGINE_DESCRIBE(Recipe, (), id, name, environment, variation, tier, laps, seed, obstacles, length,
                    difficulty, looseGround)

    static std::vector<Recipe> ReadAll(const std::filesystem::path& file);

    LevelMeta MakeMeta() const;
    /// Still without runs.
    LevelData MakeData() const;
};

/// Whether runs on one of two levels are possible on the other.
bool HaveSameTrack(LevelData, LevelData);
