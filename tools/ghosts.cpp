// ./tool ghosts LEVEL...: lets computer drivers race on each level and stores their runs in its file, the
// fastest first.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/levels/LevelDataFormat.h"
#include "game/race/DriverRace.h"

#include <algorithm>
#include <cstdio>

namespace {

// Those whom a player has to beat for gold, silver and bronze.
const std::vector<DriverRace::Driver> drivers{
    {.skill = 1, .bike = 0.6}, {.skill = 0.6, .bike = 0.45}, {.skill = 0.25, .bike = 0.3}};

void Record(const char* path) {
    LevelData level = LevelDataFormat::Read(nullptr, Engine::ReadFile(path));
    level.replays.clear();
    const Engine::Application application;
    for (DriverRace::Run& run : DriverRace::Ride(level, drivers))
        if (run.replay.header.didFinish)
            level.replays.push_back(std::make_shared<Replay>(std::move(run.replay)));
    if (level.replays.empty()) throw std::runtime_error("nobody reaches the finish");
    std::ranges::stable_sort(level.replays, {}, [](const auto& replay) { return replay->header.finishTime; });

    Engine::ReplaceFile(path, LevelDataFormat::Write(level));
    std::printf("%s:", path);
    for (const auto& replay : level.replays)
        std::printf(" %.3f s", static_cast<double>(replay->header.finishTime));
    std::puts("");
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount < 2) {
        std::fputs("usage: ./tool ghosts LEVEL...\n", stderr);
        return 2;
    }
    Engine::Log::SetQuiet(true);
    int status = 0;
    for (int i = 1; i < argumentCount; ++i) {
        try {
            Record(arguments[i]);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s: %s\n", arguments[i], error.what());
            status = 1;
        }
    }
    return status;
}
