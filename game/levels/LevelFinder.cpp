/*
 * Makes a level from a seed or finds one by a text, which is tried as a seed, then as a file, then
 * as an id.
 */
#include "game/levels/LevelFinder.h"

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/TrackGenerator.h"

#include <charconv>

using namespace Engine;

LevelData LevelFinder::Generate(int seed) {
    LevelData level(std::make_shared<LevelMeta>());
    level.seed = seed;
    // Halving first gives both environments their evenings: seeds 0 and 1 have one, 2 to 5 do not,
    // 6 and 7 do again.
    if (seed / 2 % 3 == 0) level.meta->environmentVariation = "evening";
    level.meta->environment = seed % 2 ? LevelEnvironmentType::Quarry : LevelEnvironmentType::Iceland;
    Random random(static_cast<uint64_t>(seed));
    const TrackGenerator::Settings settings{.length = random.Float(250, 450), .difficulty = random.Float()};
    level.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate(settings);
    return level;
}

Promise<LevelData> LevelFinder::Find(Component& listener, std::string what) {
    int seed = 0;
    const char* end = what.data() + what.size();
    const auto [rest, error] = std::from_chars(what.data(), end, seed);
    // The whole text must be a number that fits an int; 12abc goes on to the file and the
    // catalogue.
    if (error == std::errc() && rest == end) co_return Generate(seed);
    if (std::filesystem::is_regular_file(what))
        co_return LevelDataFormat::ReadShipped(std::make_shared<LevelMeta>(), ReadFile(what));
    // Fills the map of bundled levels, so that their ids are found there without a request.
    co_await LevelManager::LoadBundledLevels(listener);
    co_return co_await LevelManager::LoadLevelData(listener, what);
}
