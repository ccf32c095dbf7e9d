/*
 * Turns a text into a level and starts a race mode on it. RaceLevel::Find tries the text as a
 * seed, then as a file, then as an id among the bundled levels, and the first that fits wins. The
 * result carries the track data together with its surroundings, and StartGameMode moves it into
 * the mode chosen by name.
 */
#include "game/race/GameModes.h"

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/BackgroundMode.h"
#include "game/race/CannonMode.h"
#include "game/race/TestMode.h"
#include "game/race/TestTrackMode.h"

#include <charconv>

using namespace Engine;

RaceLevel RaceLevel::Generate(int seed) {
    RaceLevel level;
    level.data.seed = seed;
    // Halving first keeps this choice apart from the parity that picks the environment below:
    // seeds 0, 1, 6 and 7 get the evening, 2 to 5 keep the default.
    if (seed / 2 % 3 == 0) level.variation = "evening";
    level.environment = seed % 2 ? LevelEnvironmentType::Quarry : LevelEnvironmentType::Iceland;
    Random random(static_cast<uint64_t>(seed));
    // Braces evaluate from left to right, so the length takes the first random number and the
    // difficulty the second. Swapping them would change the tracks that seeds give.
    const TrackGenerator::Settings settings{.length = random.Float(250, 450), .difficulty = random.Float()};
    level.data.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate(settings);
    return level;
}

Promise<RaceLevel> RaceLevel::Find(Component& listener, std::string what) {
    int seed = 0;
    const char* end = what.data() + what.size();
    const auto [rest, error] = std::from_chars(what.data(), end, seed);
    // The whole text must be a number that fits an int: "12a" leaves a rest and goes on to the
    // file test.
    if (error == std::errc() && rest == end) co_return Generate(seed);
    // Only the track data comes from the file, so environment and variation keep their defaults.
    if (std::filesystem::is_regular_file(what))
        co_return RaceLevel{LevelDataFormat::Read(nullptr, ReadFile(what))};
    co_await LevelManager::LoadBundledLevels(listener);
    const auto meta = co_await LevelManager::LoadLevelMeta(listener, what);
    RaceLevel level;
    level.data = co_await LevelManager::LoadLevelData(listener, meta);
    level.environment = meta->environment;
    level.variation = meta->environmentVariation;
    co_return level;
}

GameMode* StartGameMode(const std::string& name, RaceLevel level) {
    if (name == "TestMode") return &TestMode::LoadGame(std::move(level));
    if (name == "TestTrackMode") return &TestTrackMode::LoadGame(std::move(level.data), level.environment);
    if (name == "CannonMode") return &CannonMode::LoadGame(std::move(level.data), level.environment);
    if (name == "BackgroundMode") {
        LevelEnvironmentTypeMethods::LoadLevel(level.environment)->Instantiate();
        return &BackgroundMode::StartGame(std::move(level.data), BackgroundMode::mostRacers);
    }
    return nullptr;
}
