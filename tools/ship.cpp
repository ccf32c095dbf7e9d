// ./tool ship ID SEED ENVIRONMENT LAPS NAME: makes a track and adds it to the levels that come with the game,
// in the place of the one with that id if there is one. `./tool ghosts` then gives it runs to race against.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/foundation/GamePaths.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/TrackGenerator.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

namespace {

template <class T>
void Write(const Utils::Path& file, const T& value) {
    Engine::ReplaceFile(file.unsafePath(), Engine::Json::Write(value, Engine::Json::Dialect::File));
}

void Ship(const LevelMeta& meta, uint64_t seed) {
    LevelData level;
    level.seed = static_cast<int32_t>(seed);
    level.trackData = TrackGenerator(seed).Generate({.laps = meta.laps});
    const std::string name = Utils::PathUtil::FileNameOf(meta.id);
    const Utils::Path data = GamePaths::bundledLevelDatas().WithFileName(name + ".data.qrux");
    Engine::ReplaceFile(data.unsafePath(), LevelDataFormat::Write(level));
    Write(GamePaths::bundledLevelMetas().WithFileName(name + ".meta.qrux"), meta);

    const Utils::Path list = GamePaths::bundledLevels();
    LevelManager::BundledLevels shipped;
    if (list.Exists()) Engine::Json::Read(list.ReadData(), shipped);
    if (std::ranges::find(shipped.levels, meta.id) == shipped.levels.end()) shipped.levels.push_back(meta.id);
    Write(list, shipped);
    std::puts(data.unsafePath().c_str());
}

}  // namespace

int main(int argumentCount, char** arguments) {
    LevelMeta meta;
    const auto environment = Engine::ParseEnum<LevelEnvironmentType>(argumentCount == 6 ? arguments[3] : "");
    if (environment) meta.laps = std::atoi(arguments[4]);
    if (meta.laps < 1) {
        std::fputs("usage: ./tool ship ID SEED Quarry|Iceland LAPS NAME\n", stderr);
        return 2;
    }
    meta.id = arguments[1];
    meta.environment = *environment;
    meta.name = arguments[5];
    Engine::Log::SetQuiet(true);
    const Engine::Application application;
    try {
        Ship(meta, std::strtoull(arguments[2], nullptr, 10));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", arguments[1], error.what());
        return 1;
    }
}
