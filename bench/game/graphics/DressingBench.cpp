#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/economy/Catalogues.h"
#include "game/economy/RiderGearManager.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"

#include <algorithm>
#include <ctime>
#include <limits>
#include <thread>

#include <benchmark/benchmark.h>

using ZarvoNet::Qrux::UserData::Equipment;

namespace {

/// Of this thread alone: what others do on the machine does not count.
double Milliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Dresses a racer, for a race or for a menu. It should take less than 30 ms of the main thread in all, and
// less than 8 in one frame. With pictures it tells what sending him to the card takes, too. The first racer
// of a run also waits for the driver to prepare his shaders, and to draw him is not yet usual.
void DressRacer(benchmark::State& state) {
    const bool isForMenu = state.range(0) != 0, hasPictures = state.range(1) != 0;
    const bool isFirst = state.range(2) != 0;
    double longestFrame = std::numeric_limits<double>::max();
    for (auto _ : state) {
        Engine::Application application({.isFast = false});
        const auto tables = Catalogues::Load(application.helper());
        while (tables.isPending()) application.RunFrame();
        auto& racer = Engine::Resources::Load<Engine::Template>("Menu/Racer")->Instantiate();
        Engine::SceneObject::Create("eye").Add<Engine::Camera>().object().transform.SetPosition({0, 1, -5});
        const auto runFrame = [&] {
            application.RunFrame();
            if (hasPictures) Engine::Screen::Capture();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));  // other threads work meanwhile
        };
        const auto dress = [&](const Equipment& equipment, const auto& run) {
            using Bike = BikeGraphicsComposer::Detail;
            using Rider = RiderEquipment::Detail;
            std::vector<Engine::Promise<>> looks;
            run([&] {
                looks = {racer.FindInChildren<BikeGraphicsComposer>()->Compose(
                             equipment, isForMenu ? Bike::Display : Bike::Race),
                         racer.FindInChildren<RiderEquipment>()->SetEquipment(
                             equipment.rider, isForMenu ? Rider::Display : Rider::Race)};
                runFrame();
            });
            while (looks[0].isPending() || looks[1].isPending()) run(runFrame);
        };

        if (!isFirst) {
            Equipment other;
            other.bike = Equipment::Bike::CreateWithRarity(BikePartRarity::Epic, BikePart::maxTier);
            other.rider.SetFromRiderGearSet(*RiderGearManager::GetAllRiderEquippableSets().back());
            dress(other, [](const auto& work) { work(); });
        }
        for (int i = 0; i < 3; ++i) runFrame();
        double start = Milliseconds();
        runFrame();
        const double usual = Milliseconds() - start;

        double all = 0, longest = 0;
        dress({}, [&](const auto& work) {
            start = Milliseconds();
            work();
            const double taken = std::max(Milliseconds() - start - usual, 0.0);
            all += taken;
            longest = std::max(longest, taken);
        });
        state.SetIterationTime(all / 1e3);
        longestFrame = std::min(longestFrame, longest);
    }
    state.counters["ms in longest frame"] = longestFrame;
}
BENCHMARK(DressRacer)
    ->ArgNames({"menu", "pictures", "first"})
    ->ArgsProduct({{0, 1}, {0, 1}, {0, 1}})
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace
