/*
 * Measures one call of UpdateGraphics on a racer made from the player's template. The bike stands
 * still in the snapshot while the rider's position and angle change before each call.
 */
#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"

#include <cmath>

#include <benchmark/benchmark.h>

namespace {

// Poses one racer who leans to and fro, as every fixed step does.
void PoseOneRacer(benchmark::State& state) {
    const Engine::Application application;
    LevelData level;
    level.trackData.BuildCache(0.2f);
    auto& graphics = *Engine::Resources::Load<Engine::Template>("Player/PlayerGraphics")
                          ->Instantiate()
                          .Find<PlayerGraphics>();
    graphics.Init(level, true);
    PlayerSnapshot snapshot;
    snapshot.bike.frame.position = {0, 0.58f};
    snapshot.bike.frontWheel.position = {0.97f, 0.3f};
    snapshot.bike.rearWheel.position = {-0.51f, 0.34f};
    // The time is made up and moves on by 0.1 for each iteration, independent of the clock.
    for (float time = 0; auto _ : state) {
        time += 0.1f;
        // The rider sways between -0.3 and 0.1 across, and his angle between 25 and 45, both in
        // step with the same sine.
        snapshot.rider.position = {-0.1f + 0.2f * std::sin(time), 1.15f};
        snapshot.rider.angle = 35 + 10 * std::sin(time);
        graphics.UpdateGraphics(snapshot);
    }
}
BENCHMARK(PoseOneRacer)->Unit(benchmark::kMicrosecond);

}  // namespace
