// ./tool ship: makes the tracks of art/tracks.json, which are the levels that come with the game, in their
// order.
// `./tool ghosts assets/data/Levels/Data/*` then gives them runs to race against.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/TrackGenerator.h"

#include <cstdio>

namespace {

struct Recipe {
    std::string id, name;
    LevelEnvironmentType environment{};
    int seed = 0;
    int laps = 1;
    float length = 0, difficulty = 0, looseGround = 0;  ///< see TrackGenerator::Settings

    ENGINE_DESCRIBE(Recipe, (), id, name, environment, seed, laps, length, difficulty, looseGround)
};

template <class T>
void Write(const Utils::Path& file, const T& value) {
    Engine::ReplaceFile(file.unsafePath(), Engine::Json::Write(value, Engine::Json::Dialect::File));
}

void Ship(const Recipe& recipe) {
    LevelMeta meta;
    meta.id = recipe.id;
    meta.name = recipe.name;
    meta.environment = recipe.environment;
    meta.laps = recipe.laps;
    LevelData level;
    level.seed = recipe.seed;
    level.trackData = TrackGenerator(static_cast<uint64_t>(recipe.seed))
                          .Generate({.length = recipe.length,
                                     .laps = recipe.laps,
                                     .difficulty = recipe.difficulty,
                                     .looseGround = recipe.looseGround});
    const std::string name = Utils::PathUtil::FileNameOf(meta.id);
    const Utils::Path data = GamePaths::bundledLevelDatas().WithFileName(name + ".data.qrux");
    Engine::ReplaceFile(data.unsafePath(), LevelDataFormat::Write(level));
    Write(GamePaths::bundledLevelMetas().WithFileName(name + ".meta.qrux"), meta);
    std::puts(data.unsafePath().c_str());
}

}  // namespace

int main() {
    Engine::Log::SetQuiet(true);
    const Engine::Application application;
    try {
        LevelManager::BundledLevels shipped;
        for (const auto& recipe :
             Engine::Json::Read<std::vector<Recipe>>(Engine::ReadFile("art/tracks.json"))) {
            Ship(recipe);
            shipped.levels.push_back(recipe.id);
        }
        Write(GamePaths::bundledLevels(), shipped);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "art/tracks.json: %s\n", error.what());
        return 1;
    }
}
