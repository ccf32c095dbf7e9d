/*
 * Measures a frame in which eight bikes throw dust on a generated track. The benchmark moves the
 * wheels itself instead of simulating bikes, collects the draw calls of the particles and then
 * runs the application's frame.
 */
#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Camera.h"
#include "game/graphics/BikeParticlesController.h"
#include "game/graphics/TrackParticles.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"

#include <benchmark/benchmark.h>

namespace {

// A frame of the dust behind eight bikes that ride side by side on full throttle, with all that drawing it
// asks of the program itself.
void ThrowDustOfEight(benchmark::State& state) {
    Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    LevelData data;
    // The fixed seed gives the same track in every run, so that results can be compared.
    data.trackData = TrackGenerator(1).Generate({.length = 2000, .laps = 1});
    level.SetLevelData(data);
    const auto& camera = Engine::SceneObject::Create("Camera").Add<Engine::Camera>();
    std::vector<BikeParticlesController*> bikes;
    for (int i = 0; i < 8; ++i) {
        bikes.push_back(Engine::Resources::Load<Engine::Template>("Player/BikeParticles")
                            ->Instantiate()
                            .Find<BikeParticlesController>());
        bikes.back()->Init(level, nullptr);
    }
    std::vector<Engine::DrawCall> calls;
    float x = 50;
    const auto ride = [&] {
        // Goes back to 50 once 1900 is reached, which keeps the bikes within the 2000 of the track
        // however many iterations there are.
        x = x < 1900 ? x + 0.3f : 50;
        calls.clear();
        for (BikeParticlesController* bike : bikes) {
            bike->frontWheelHubPosition = {x + 1.5f, 1};
            bike->rearWheelHubPosition = {x, 1};
            // Contact with both wheels and full throttle, set anew in each frame.
            bike->hasFrontWheelContact = bike->hasRearWheelContact = bike->isThrottling = true;
            bike->speed = 0.5f;
            for (const auto& setting : bike->bikeParticles->particles)
                setting.particleSystem->Collect(camera, calls);
        }
        application.RunFrame();
    };
    // Lets the dust build up first, so that measuring does not begin with empty particle systems.
    for (int i = 0; i < 120; ++i) ride();
    for (auto _ : state) ride();
}
BENCHMARK(ThrowDustOfEight)->Unit(benchmark::kMicrosecond);

}  // namespace
