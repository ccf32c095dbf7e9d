#include "game/developer/GameModes.h"

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "game/developer/BackgroundMode.h"
#include "game/developer/CannonMode.h"
#include "game/developer/TestMode.h"
#include "game/developer/TestTrackMode.h"
#include "game/developer/neural/GeneticMode.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/TrackGenerator.h"
#include "game/play/TrackRace.h"

#include <charconv>

using namespace Engine;

LevelData GameModes::GenerateLevel(int seed) {
    LevelData level(std::make_shared<LevelMeta>());
    level.seed = seed;
    if (seed / 2 % 3 == 0) level.meta->environmentVariation = "evening";
    level.meta->environment = seed % 2 ? LevelEnvironmentType::Quarry : LevelEnvironmentType::Iceland;
    Random random(static_cast<uint64_t>(seed));
    const TrackGenerator::Settings settings{.length = random.Float(250, 450), .difficulty = random.Float()};
    level.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate(settings);
    return level;
}

Promise<LevelData> GameModes::FindLevel(Component& listener, std::string what) {
    int seed = 0;
    const char* end = what.data() + what.size();
    const auto [rest, error] = std::from_chars(what.data(), end, seed);
    if (error == std::errc() && rest == end) co_return GenerateLevel(seed);
    if (std::filesystem::is_regular_file(what))
        co_return LevelDataFormat::ReadShipped(std::make_shared<LevelMeta>(), ReadFile(what));
    co_await LevelManager::LoadBundledLevels(listener);
    co_return co_await LevelManager::LoadLevelData(listener, what);
}

Promise<> GameModes::Start(const std::string& name, LevelData level) {
    if (name == "TrackRace") return TrackRace::LoadGame(std::move(level));
    if (name == "TestMode") return TestMode::LoadGame(std::move(level));
    if (name == "TestTrackMode") return TestTrackMode::LoadGame(std::move(level), {});
    if (name == "CannonMode") return CannonMode::LoadGame(std::move(level));
    if (name == "GeneticMode") return GeneticMode::LoadGame();
    if (name == "BackgroundMode") {
        GameMode::debug().numberOfPlayers = BackgroundMode::mostRacers;
        LevelEnvironmentTypeMethods::LoadLevel(level.meta->environment)->Instantiate();
        return BackgroundMode::StartGame(std::move(level));
    }
    return Promise<>::Rejected("there is no mode " + name);
}
