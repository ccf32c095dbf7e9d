#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Camera.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include <benchmark/benchmark.h>

namespace {

// 1,000 m in two laps.
LevelData MakeLevel() {
    LevelData data;
    data.trackData = TrackGenerator(1).Generate({.length = 500, .laps = 2});
    return data;
}

void SetLevelData(benchmark::State& state) {
    Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    const LevelData data = MakeLevel();
    for (auto _ : state) {
        level.SetLevelData(data);
        application.RunFrame();  // makes the ground for rigid bodies
    }
}
BENCHMARK(SetLevelData)->Unit(benchmark::kMillisecond);

// The whole level from its files, and the longest frame of it.
void BuildLevel(benchmark::State& state) {
    const LevelData data = MakeLevel();
    double longest = 0, frames = 0;
    for (auto _ : state) {
        Engine::Application application({.isFast = false});
        const auto time = [&](auto work) {
            const double start = application.clock.realTime();
            work();
            longest = std::max(longest, application.clock.realTime() - start);
            ++frames;
        };
        Level* level = nullptr;
        time([&] {
            level = Engine::Resources::Load<Engine::Template>("Level/Quarry")->Instantiate().Find<Level>();
        });
        std::optional<Engine::Promise<>> built;
        time([&] { built = level->Build(data); });
        while (built->isPending()) time([&] { application.RunFrame(); });
    }
    state.counters["longest frame in ms"] = longest * 1000;
    state.counters["frames"] = frames / static_cast<double>(state.iterations());
}
BENCHMARK(BuildLevel)->Unit(benchmark::kMillisecond);

// A frame while the camera travels along ten kilometres at 25 m/s. The longest should stay below 16 ms.
void TravelAlongLevel(benchmark::State& state) {
    Engine::Application application;
    Level& level = *Engine::Resources::Load<Engine::Template>("Level/Quarry")->Instantiate().Find<Level>();
    LevelData data = MakeLevel();
    data.trackData.laps = 20;
    const auto built = level.Build(data);
    while (built.isPending()) application.RunFrame();
    auto& camera = Engine::SceneObject::Create("Camera").Add<Engine::Camera>();
    std::chrono::duration<double, std::milli> longest{0};
    float x = 0;
    for (auto _ : state) {
        x = std::fmod(x + 25 / 60.0f, level.levelData().finishLineWorldPosition());
        camera.object().transform.SetPosition({x, level.GetCachedElevation(x) + 3, -16});
        const auto start = std::chrono::steady_clock::now();
        application.RunFrame();
        longest = std::max<decltype(longest)>(longest, std::chrono::steady_clock::now() - start);
    }
    state.counters["longest frame in ms"] = longest.count();
}
BENCHMARK(TravelAlongLevel)->Unit(benchmark::kMillisecond);

}  // namespace
