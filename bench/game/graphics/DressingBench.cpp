#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/economy/Catalogues.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"

#include <algorithm>
#include <ctime>
#include <limits>
#include <thread>

#include <benchmark/benchmark.h>

namespace {

/// Of this thread alone: what others do on the machine does not count.
double Milliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Dresses the first racer of a run, for a race or for a menu. He should take less than 30 ms of the main
// thread in all, and less than 8 in one frame. With pictures it tells what sending him to the card and
// painting him takes, too.
void DressFirstRacer(benchmark::State& state) {
    const bool isForMenu = state.range(0) != 0, hasPictures = state.range(1) != 0;
    double longestFrame = std::numeric_limits<double>::max();
    for (auto _ : state) {
        Engine::Application application({.isFast = false});
        const auto tables = Catalogues::Load(application.helper());
        while (tables.isPending()) application.RunFrame();
        const ZarvoNet::Qrux::UserData::Equipment equipment;
        auto& racer = Engine::Resources::Load<Engine::Template>("Menu/Racer")->Instantiate();
        Engine::SceneObject::Create("eye").Add<Engine::Camera>().object().transform.SetPosition({0, 1, -5});
        auto& bike = *racer.FindInChildren<BikeGraphicsComposer>();
        auto& rider = *racer.FindInChildren<RiderEquipment>();
        const auto runFrame = [&] {
            application.RunFrame();
            if (hasPictures) Engine::Screen::Capture();
        };
        for (int i = 0; i < 3; ++i) runFrame();
        double start = Milliseconds();
        runFrame();
        const double usual = Milliseconds() - start;

        double all = 0, longest = 0;
        const auto measure = [&](const auto& work) {
            start = Milliseconds();
            work();
            const double taken = std::max(Milliseconds() - start - usual, 0.0);
            all += taken;
            longest = std::max(longest, taken);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));  // files are read meanwhile
        };
        std::vector<Engine::Promise<>> looks;
        measure([&] {
            using Bike = BikeGraphicsComposer::Detail;
            using Rider = RiderEquipment::Detail;
            looks = {bike.Compose(equipment, isForMenu ? Bike::Display : Bike::Race),
                     rider.SetEquipment(equipment.rider, isForMenu ? Rider::Display : Rider::Race)};
            runFrame();
        });
        while (looks[0].isPending() || looks[1].isPending()) measure(runFrame);
        for (int i = 0; i < 3; ++i) measure(runFrame);
        state.SetIterationTime(all / 1e3);
        longestFrame = std::min(longestFrame, longest);
    }
    state.counters["ms in longest frame"] = longestFrame;
}
BENCHMARK(DressFirstRacer)
    ->ArgNames({"menu", "pictures"})
    ->ArgsProduct({{0, 1}, {0, 1}})
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace
