// ./tool drivers [COUNT [SEED]]: lets eight computer drivers, from a beginner on the slowest bike to a master
// on the best, race on so many generated tracks, and prints their times and (crashes).

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "game/levels/LevelData.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/DriverRace.h"
#include "tools/Tool.h"

#include <chrono>
#include <cstdio>

// The seeds count up from SEED, so one track can be ridden again with COUNT 1 and the seed that
// its line begins with. The exit code is 0 even when drivers do not finish.
int Run(int argumentCount, char** arguments) {
    constexpr int driverCount = 8;
    RequireArguments(argumentCount, 0, 2);
    const int count = argumentCount > 1 ? NumberOf<int>(arguments[1]) : 100;
    const int first = argumentCount > 2 ? NumberOf<int>(arguments[2]) : 1;
    Engine::Log::SetQuiet(true);

    std::vector<DriverRace::Driver> drivers;
    for (int i = 0; i < driverCount; ++i) {
        // Spreads the drivers evenly from 0 to 1: the second of eight gets 1/7, about 0.14. The
        // 1.0 keeps this from being a division of integers, which would give 0 to all but the
        // last.
        const double share = i / (driverCount - 1.0);
        drivers.push_back({.skill = share, .courage = share, .bike = share});
    }
    int finished = 0, crashes = 0;
    double ridden = 0;  // seconds
    const auto start = std::chrono::steady_clock::now();
    for (int seed = first; seed < first + count; ++seed) {
        Engine::Application application;
        LevelData level;
        level.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate({});
        std::printf("%4d", seed);
        for (const auto& [replay, crashed] : DriverRace::Ride(level, drivers)) {
            finished += replay.header.didFinish;
            crashes += crashed;
            // Who did not finish shows how far he came instead. Both forms take eight characters,
            // and a single digit of crashes in brackets as many as the three spaces, so the
            // columns stay aligned.
            if (replay.header.didFinish)
                std::printf(" %7.2f", static_cast<double>(replay.header.finishTime));
            else
                std::printf(" %6.0fm", static_cast<double>(replay.header.distanceTraveled));
            crashed ? std::printf("(%d)", crashed) : std::printf("   ");
        }
        std::puts("");
        std::fflush(stdout);
        // The clock belongs to this track's application, so its time is added once per track and
        // not once per driver.
        ridden += application.clock.time;
    }
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    std::printf("%d of %d runs finished, %d crashes; %.0f times faster than real time\n", finished,
                count * driverCount, crashes, ridden / took.count());
    return 0;
}
