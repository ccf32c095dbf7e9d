// ./tool ship: makes the tracks of art/tracks.json, which are the levels that come with the game, in their
// order, and those of art/built.json, which the server publishes for the riders that it brings along. Runs
// that a level has stay, as long as its track is the same.
// Drivers race on each track of the career that is new or has changed, which gives it its runs. Then it is
// looked at as `./tool inspect` does, which takes some minutes. One with a fault is left without runs: the
// next time it is looked at again, and until then it does not pass ./check.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "tools/Project.h"
#include "tools/Tool.h"
#include "tools/shipping/Ghosts.h"
#include "tools/shipping/Inspection.h"
#include "tools/shipping/Pace.h"
#include "tools/shipping/Recipe.h"

#include <cstdio>
#include <map>
#include <sstream>
#include <utility>

namespace {

template <class T>
void Write(const Utils::Path& file, const T& value) {
    Engine::ReplaceFile(file.unsafePath(), Engine::Json::Write(value, Engine::Json::Dialect::File));
}

// Gives a level the runs of its older file, when they were ridden on the same track.
void KeepRuns(LevelData& level, const Utils::Path& file) {
    if (!file.Exists()) return;
    LevelData older = LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(file.unsafePath()));
    if (HaveSameTrack(level, older)) level.replays = std::move(older.replays);
}

struct Level {
    std::filesystem::path file;
    bool hasRuns = false;
};

Level Ship(const Recipe& recipe, const Utils::Path& folder) {
    LevelData level = recipe.MakeData();
    const std::string name = Utils::PathUtil::FileNameOf(recipe.id);
    const Utils::Path data = folder.AppendDir("Data").WithFileName(name + ".data.qrux");
    KeepRuns(level, data);
    Engine::ReplaceFile(data.unsafePath(), LevelDataFormat::WriteShipped(level));
    Write(folder.AppendDir("Meta").WithFileName(name + ".meta.qrux"), recipe.MakeMeta());
    return {data.unsafePath(), !level.replays.empty()};
}

std::vector<Level> ShipAll(const std::filesystem::path& recipes, const Utils::Path& folder) {
    std::vector<Level> levels;
    LevelManager::BundledLevels shipped;
    for (const auto& recipe : Recipe::ReadAll(recipes)) {
        levels.push_back(Ship(recipe, folder));
        shipped.levels.push_back(recipe.id);
    }
    Write(folder.WithFileName("levels.json"), shipped);
    return levels;
}

// Gives those of the career.
std::vector<Level> ShipTracks() {
    const Engine::Application application;
    const Utils::Path folder = GamePaths::bundledLevels().AsDir();
    ShipAll(InProject("art/built.json"), folder.AppendDir("Built"));
    return ShipAll(InProject("art/tracks.json"), folder);
}

void DropRuns(const std::filesystem::path& file) {
    LevelData level = LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(file));
    level.replays.clear();
    Engine::ReplaceFile(file, LevelDataFormat::WriteShipped(level));
}

void RenewPace(const ShippedTrack& track) {
    const auto table = InProject("art/economy/pace.csv");
    std::map<std::string, std::string> lines;
    std::istringstream old(Engine::ReadFile(table));
    for (std::string line; std::getline(old, line);) lines[line.substr(0, line.find(','))] = line;
    lines[track.meta.id] = MeasurePace(track);
    std::string all;
    for (const auto& [id, line] : lines) all += line + '\n';
    Engine::ReplaceFile(table, all);
}

// Gives a track its runs when nothing is wrong with it.
bool Finish(const std::filesystem::path& file) {
    try {
        RecordGhosts(file);
        if (Passes(file)) {
            RenewPace(ShippedTrack(file));
            return true;
        }
    } catch (const std::exception& error) {
        std::printf("%s: %s\n", file.c_str(), error.what());
    }
    DropRuns(file);
    return false;
}

}  // namespace

int Run(int argumentCount, char**) {
    RequireArguments(argumentCount, 0, 0);
    Engine::Log::SetQuiet(true);
    int finished = 0, faulty = 0;
    for (const Level& level : ShipTracks())
        if (!level.hasRuns) ++(Finish(level.file) ? finished : faulty);
    std::printf("%d new or changed tracks are ready, %d have faults\n", finished, faulty);
    return faulty > 0;
}
