#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Camera.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include <benchmark/benchmark.h>

namespace {

// Seconds that this thread has worked, which other programs do not disturb.
double ownTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

// Laps of 500 m, with their heights, as level files have them.
LevelData MakeLevel(int laps = 2) {
    LevelData data;
    data.trackData = TrackGenerator(1).Generate({.length = 500, .laps = laps});
    data.trackData.AddExtents();
    data.trackData.BuildHeights(Level::vertexSpacing);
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

// The whole level from its files, and the longest frame of it in the quickest run. It should stay below 16 ms
// also when the track is long.
void BuildLevel(benchmark::State& state) {
    const LevelData data = MakeLevel(static_cast<int>(state.range(0)) * 2);
    double longestOfQuickest = 1, frames = 0;
    for (auto _ : state) {
        double longest = 0;
        Engine::Application application({.isFast = false});
        const auto time = [&](auto work) {
            const double start = ownTime();
            work();
            longest = std::max(longest, ownTime() - start);
            ++frames;
        };
        Level* level = nullptr;
        time([&] {
            level = Engine::Resources::Load<Engine::Template>("Level/Quarry")->Instantiate().Find<Level>();
        });
        std::optional<Engine::Promise<>> built;
        time([&] { built = level->Build(data); });
        while (built->isPending()) time([&] { application.RunFrame(); });
        longestOfQuickest = std::min(longestOfQuickest, longest);
    }
    state.counters["longest frame in ms"] = longestOfQuickest * 1000;
    state.counters["frames"] = frames / static_cast<double>(state.iterations());
}
BENCHMARK(BuildLevel)->ArgName("km")->Arg(1)->Arg(20)->Unit(benchmark::kMillisecond);

// A frame while the camera travels along ten kilometres at 25 m/s. The longest should stay below 16 ms.
void TravelAlongLevel(benchmark::State& state) {
    Engine::Application application;
    Level& level = *Engine::Resources::Load<Engine::Template>("Level/Quarry")->Instantiate().Find<Level>();
    const LevelData data = MakeLevel(20);
    const auto built = level.Build(data);
    while (built.isPending()) application.RunFrame();
    auto& camera = Engine::SceneObject::Create("Camera").Add<Engine::Camera>();
    double longest = 0;
    float x = 0;
    for (auto _ : state) {
        x = std::fmod(x + 25 / 60.0f, level.levelData().finishLineWorldPosition());
        camera.object().transform.SetPosition({x, level.GetCachedElevation(x) + 3, -16});
        const double start = ownTime();
        application.RunFrame();
        longest = std::max(longest, ownTime() - start);
    }
    state.counters["longest frame in ms"] = longest * 1000;
}
BENCHMARK(TravelAlongLevel)->Unit(benchmark::kMillisecond);

}  // namespace
