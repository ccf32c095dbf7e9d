// ./tool stuck [LEVEL...]: puts riders back every three metres of each level, by default of all that come
// with the game, on bikes from the slowest to the best. Names the places from which the throttle alone does
// not bring them on.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/LevelDataFormat.h"
#include "game/race/DeadEnds.h"
#include "tools/Project.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace {

using Path = std::filesystem::path;

std::vector<Path> AllLevels() {
    std::vector<Path> levels;
    const Path folder = InProject("assets/data/Levels");
    for (const char* part : {"Data", "Built/Data"})
        for (const auto& file : std::filesystem::directory_iterator(folder / part)) levels.push_back(file);
    std::ranges::sort(levels);
    return levels;
}

bool HasDeadEnds(const Path& path) {
    constexpr float spacing = 3;
    const Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    level.SetLevelData(LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(path)));
    bool hasAny = false;
    for (const double bike : {0.0, 0.25, 0.5, 0.75, 1.0}) {
        const std::vector<float> places = DeadEnds::Find(level, bike, spacing);
        if (places.empty()) continue;
        hasAny = true;
        std::printf("%s, bike %.2f: nobody gets on from", path.stem().stem().c_str(), bike);
        for (const float place : places) std::printf(" %.0f", static_cast<double>(place));
        std::puts(" m");
        std::fflush(stdout);
    }
    return hasAny;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    Engine::Log::SetQuiet(true);
    std::vector<Path> levels(arguments + 1, arguments + argumentCount);
    if (levels.empty()) levels = AllLevels();
    const auto count = std::ranges::count_if(levels, HasDeadEnds);
    std::printf("%zu levels, %td with a dead end\n", levels.size(), count);
    return count > 0;
}
