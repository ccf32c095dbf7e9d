#include "engine/core/Application.h"
#include "game/economy/Catalogues.h"

#include <benchmark/benchmark.h>

namespace {

// All design tables, as at the start of the game.
void LoadCatalogues(benchmark::State& state) {
    for (auto _ : state) {
        Engine::Application application;  // loads them once
        const auto loaded = Catalogues::Load(application.helper());
        while (loaded.isPending()) application.RunFrame();
    }
}
BENCHMARK(LoadCatalogues)->Unit(benchmark::kMillisecond);

}  // namespace
