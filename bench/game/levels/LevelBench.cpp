#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"

#include <benchmark/benchmark.h>

namespace {

// The ground of a level of 1,000 m in two laps, without anything to see.
void SetLevelData(benchmark::State& state) {
    Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    LevelData data;
    data.trackData = TrackGenerator(1).Generate({.length = 500, .laps = 2});
    for (auto _ : state) level.SetLevelData(data);
}
BENCHMARK(SetLevelData)->Unit(benchmark::kMillisecond);

}  // namespace
