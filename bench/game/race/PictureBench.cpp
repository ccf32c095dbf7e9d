#include "engine/core/Application.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "game/economy/Catalogues.h"
#include "game/levels/LevelFinder.h"
#include "game/play/TrackRace.h"

#include <algorithm>

#include <benchmark/benchmark.h>

namespace {

constexpr int heaviest = 12;  // of the first 60 generated levels

// Pictures of a race of five: at the start with everybody in view, then riding. The most that one of them
// asks of the graphics card should stay below 150 calls and 250,000 triangles.
void ShowRace(benchmark::State& state) {
    Engine::Application application;
    const auto tables = Catalogues::Load(application.helper());
    while (tables.isPending()) application.RunFrame();
    const auto race = TrackRace::LoadGame(LevelFinder::Generate(heaviest));
    while (race.isPending()) application.RunFrame();
    application.RunFor(static_cast<double>(state.range(0)) + 0.1);
    Engine::Screen::Capture();  // sends everything to the card, and draws the shadows that stay
    Engine::Painter::Effort most = Engine::Painter::Current().effort();
    for (auto _ : state) {
        application.RunFrame();
        Engine::Screen::Capture();
        const auto& effort = Engine::Painter::Current().effort();
        most.drawCalls = std::max(most.drawCalls, effort.drawCalls);
        most.triangles = std::max(most.triangles, effort.triangles);
    }
    state.counters["draw calls"] = most.drawCalls;
    state.counters["triangles"] = static_cast<double>(most.triangles);
}
BENCHMARK(ShowRace)->ArgName("second")->Arg(0)->Arg(5)->Unit(benchmark::kMillisecond);

}  // namespace
