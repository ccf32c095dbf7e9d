/*
 * Measures the physics of one bike on artificial hills, without drawing. Each iteration feeds in
 * the throttle, advances the physics by one fixed step and updates the material; Hills stands in
 * for the ground of a real level.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/levels/LevelGround.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <cmath>

#include <benchmark/benchmark.h>

namespace {

// Gentle hills all the way.
struct Hills : LevelGround {
    // Waves between 0 and 3, with a crest about every 314 samples. At 0.2 m each that is some 63
    // m, and all the samples make 20 km.
    Hills() : heights(100000) {
        for (size_t i = 0; i < heights.size(); ++i)
            heights[i] = 1.5f - 1.5f * std::cos(static_cast<float>(i) * 0.02f);
    }
    const std::vector<float>& heightData() const override { return heights; }
    Engine::Vector2 heightScale() const override { return Engine::Vector2(0.2f, 1) * PhysicsScale::meters2Verlet; }
    TrackData::TrackMaterialProportions GetTrackMaterialProportions(float) const override { return {.dirt = 255}; }
    float GetSlope(float) const override { return 0.5f; }

    std::vector<float> heights;
};

// One fixed step of a racer at full throttle; 60,000 a second are wanted.
void RideOneStep(benchmark::State& state) {
    Engine::Application application;
    const Hills ground;
    auto& physics = Engine::SceneObject::Create("Bike").Add<PlayerPhysics>();
    physics.Init(ground, false);
    int step = 0;
    for (auto _ : state) {
        // Starts again after a crash and on every 3600th step, so that riding is measured and the
        // bike stays on the ground that there is.
        if (++step % 3600 == 0 || physics.bike->isCrashing) physics.Respawn({0, 0});
        physics.HandleInput({.throttle = true});
        physics.UpdatePhysics(Engine::Clock::fixedStep);
        physics.UpdateMaterial();
    }
    // Makes the report show steps per second.
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(RideOneStep)->Unit(benchmark::kMicrosecond);

}  // namespace
