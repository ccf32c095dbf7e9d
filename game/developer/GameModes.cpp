/*
 * Maps the names of modes to functions that load them, so that a race can be started from a plain
 * string. Start looks the name up in the table and hands the level on to the entry it finds.
 */
#include "game/developer/GameModes.h"

#include "game/developer/BackgroundMode.h"
#include "game/developer/CannonMode.h"
#include "game/developer/TestMode.h"
#include "game/developer/TestTrackMode.h"
#include "game/developer/neural/GeneticMode.h"
#include "game/play/TrackRace.h"

#include <algorithm>

using namespace Engine;

const std::vector<GameModes::Mode>& GameModes::all() {
    // Built at the first call and shared by all later ones, so iterators from separate calls
    // belong together. The last two modes ignore the level they are given.
    static const std::vector<Mode> modes{
        {"TrackRace", [](LevelData level) { return TrackRace::LoadGame(std::move(level)); }},
        {"TestMode", [](LevelData level) { return TestMode::LoadGame(std::move(level)); }},
        {"TestTrackMode", [](LevelData level) { return TestTrackMode::LoadGame(std::move(level)); }},
        {"BackgroundMode", [](LevelData level) { return BackgroundMode::LoadGame(std::move(level)); }},
        {"CannonMode", [](LevelData) { return CannonMode::LoadGame(CannonMode::GenerateLevel()); }},
        {"GeneticMode", [](LevelData) { return GeneticMode::LoadGame(); }},
    };
    return modes;
}

Promise<> GameModes::Start(const std::string& name, LevelData level) {
    // An empty name takes the first entry, so TrackRace has to stay there. An unknown name gives a
    // rejected promise and no exception.
    const auto mode = name.empty() ? all().begin() : std::ranges::find(all(), name, &Mode::name);
    if (mode == all().end()) return Promise<>::Rejected("there is no mode " + name);
    return mode->start(std::move(level));
}
