// ./tool inspect [LEVEL...]: names all that is wrong with levels that come with the game, by default with
// each of them: places from which nobody gets on, views past the world, runs of another shape, challenges
// that nobody fulfils, and whatever else the list in tools/shipping/Inspection.cpp has. Fails when there is
// anything to name. A level of the career takes a minute or two.

#include "engine/core/Log.h"
#include "tools/Project.h"
#include "tools/Tool.h"
#include "tools/shipping/Inspection.h"

#include <algorithm>
#include <cstdio>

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

}  // namespace

int Run(int argumentCount, char** arguments) {
    Engine::Log::SetQuiet(true);
    std::vector<Path> levels;
    std::transform(arguments + 1, arguments + argumentCount, std::back_inserter(levels), LevelFile);
    if (levels.empty()) levels = AllLevels();
    const auto count = std::ranges::count_if(levels, [](const Path& level) { return !Passes(level); });
    std::printf("%zu levels, %td with faults\n", levels.size(), count);
    return count > 0;
}
