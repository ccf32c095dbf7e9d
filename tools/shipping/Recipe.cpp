/*
 * Reads the recipes of levels from a JSON file and turns each into meta data and level data. A
 * recipe with obstacles is built from them, one without is generated from its seed and settings.
 */
#include "tools/shipping/Recipe.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"

std::vector<Recipe> Recipe::ReadAll(const std::filesystem::path& file) {
    return Engine::Json::Read<std::vector<Recipe>>(Engine::ReadFile(file));
}

LevelMeta Recipe::MakeMeta() const {
    LevelMeta meta;
    meta.id = id;
    meta.name = name;
    meta.environment = environment;
    meta.environmentVariation = variation;
    meta.targetBikeTier = tier;
    meta.laps = laps;
    return meta;
}

LevelData Recipe::MakeData() const {
    LevelData level;
    level.seed = seed;
    level.trackData =
        obstacles.empty()
            ? TrackGenerator(static_cast<uint64_t>(seed))
                  .Generate(
                      {.length = length, .laps = laps, .difficulty = difficulty, .looseGround = looseGround})
            : TrackGenerator::Build(obstacles, laps);
    return level;
}

// Works on copies, so it may drop their runs; whatever else the format writes has to agree byte
// for byte.
bool HaveSameTrack(LevelData one, LevelData other) {
    one.replays.clear();
    other.replays.clear();
    return LevelDataFormat::Write(one) == LevelDataFormat::Write(other);
}
