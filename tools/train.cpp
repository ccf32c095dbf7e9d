// ./tool train [MINUTES [LEVEL...]]: trains neural drivers for so long, one by default, and prints how they
// get on. They are kept in build/training, so that the next training goes on from there. At the end all of
// them race on these levels of the game, and the farthest way is printed; 0 minutes only let them race.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/developer/neural/GeneticMode.h"
#include "game/levels/Level.h"
#include "game/levels/LevelDataFormat.h"
#include "tools/Project.h"
#include "tools/Tool.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <random>

using namespace Engine;

namespace {

const std::filesystem::path folder = InProject("build/training");

double BestFitness(const GeneticMode& mode) {
    std::optional<float> best;
    for (const auto& genome : mode.population.genomes) best = std::max(best, genome->fitness);
    return static_cast<double>(best.value_or(0));
}

void Train(double minutes) {
    using Time = std::chrono::steady_clock;
    Application application({.dataFolder = folder});
    application.random = Random(std::random_device()());
    const GeneticMode& mode = GeneticMode::Begin();
    const auto end = Time::now() + std::chrono::duration<double, std::ratio<60>>(minutes);
    int printed = 0;
    while (Time::now() < end) {
        application.RunFrame();
        if (mode.generationNumber % 10 || mode.generationNumber == printed) continue;
        printed = mode.generationNumber;
        std::printf("generation %d, track %d (%.1f to %.1f m): best fitness %.2f\n", printed, mode.levelIndex,
                    static_cast<double>(mode.minDeltaElevation), static_cast<double>(mode.maxDeltaElevation),
                    BestFitness(mode));
        std::fflush(stdout);
    }
}

void Test(const std::string& id) {
    Application application({.dataFolder = folder});
    const LevelData level = LevelDataFormat::ReadShipped(nullptr, ReadFile(LevelFile(id)));
    const GeneticMode& mode = GeneticMode::BeginTest(level);
    const auto isNew = [](const auto& genome) { return !genome->fitness; };
    while (std::ranges::any_of(mode.population.genomes, isNew)) application.RunFrame();
    const double best = BestFitness(mode);
    if (best > 1)
        std::printf("%s: the best finishes after %.2f s\n", id.c_str(), 120 - best);
    else
        std::printf("%s: the best comes as far as %.0f %%\n", id.c_str(), best * 100);
}

}  // namespace

int Run(int count, char** arguments) {
    Log::SetQuiet(true);
    if (const double minutes = count > 1 ? NumberOf<double>(arguments[1]) : 1; minutes > 0) Train(minutes);
    for (int i = 2; i < count; ++i) Test(arguments[i]);
    return 0;
}
