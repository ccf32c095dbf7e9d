// ./tool ship: makes the tracks of art/tracks.json, which are the levels that come with the game, in their
// order, and those of art/built.json, which the server publishes for the riders that it brings along. Runs
// that a level has stay, as long as its track is the same.
// `./tool ghosts assets/data/Levels/Data/*` gives them new ones to race against.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/TrackGenerator.h"
#include "tools/Project.h"

#include <cstdio>
#include <utility>

namespace {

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

    TrackData MakeTrack() const {
        if (!obstacles.empty()) return TrackGenerator::Build(obstacles, laps);
        return TrackGenerator(static_cast<uint64_t>(seed))
            .Generate({.length = length, .laps = laps, .difficulty = difficulty, .looseGround = looseGround});
    }
};

template <class T>
void Write(const Utils::Path& file, const T& value) {
    Engine::ReplaceFile(file.unsafePath(), Engine::Json::Write(value, Engine::Json::Dialect::File));
}

// Gives a level the runs of its older file, when they were ridden on the same track.
void KeepRuns(LevelData& level, const Utils::Path& file) {
    if (!file.Exists()) return;
    LevelData older = LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(file.unsafePath()));
    auto runs = std::exchange(older.replays, {});
    if (LevelDataFormat::Write(older) == LevelDataFormat::Write(level)) level.replays = std::move(runs);
}

void Ship(const Recipe& recipe, const Utils::Path& folder) {
    LevelMeta meta;
    meta.id = recipe.id;
    meta.name = recipe.name;
    meta.environment = recipe.environment;
    meta.environmentVariation = recipe.variation;
    meta.targetBikeTier = recipe.tier;
    meta.laps = recipe.laps;
    LevelData level;
    level.seed = recipe.seed;
    level.trackData = recipe.MakeTrack();
    const std::string name = Utils::PathUtil::FileNameOf(meta.id);
    const Utils::Path data = folder.AppendDir("Data").WithFileName(name + ".data.qrux");
    KeepRuns(level, data);
    Engine::ReplaceFile(data.unsafePath(), LevelDataFormat::WriteShipped(level));
    Write(folder.AppendDir("Meta").WithFileName(name + ".meta.qrux"), meta);
    std::puts(data.unsafePath().c_str());
}

void ShipAll(const std::filesystem::path& recipes, const Utils::Path& folder) {
    LevelManager::BundledLevels shipped;
    for (const auto& recipe : Engine::Json::Read<std::vector<Recipe>>(Engine::ReadFile(recipes))) {
        Ship(recipe, folder);
        shipped.levels.push_back(recipe.id);
    }
    Write(folder.WithFileName("levels.json"), shipped);
}

}  // namespace

int main() {
    Engine::Log::SetQuiet(true);
    const Engine::Application application;
    try {
        const Utils::Path levels = GamePaths::bundledLevels().AsDir();
        ShipAll(InProject("art/tracks.json"), levels);
        ShipAll(InProject("art/built.json"), levels.AppendDir("Built"));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
