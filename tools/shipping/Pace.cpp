/*
 * Lets computer drivers ride a track and puts their times into one line, separated by commas.
 * First come the id and the finish times of the stored replays, then strong riders on ever better
 * bikes. A middling rider and one who only holds the throttle close it, both on the bike of the
 * track's tier.
 */
#include "tools/shipping/Pace.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "game/race/DriverRace.h"

#include <algorithm>
#include <string>
#include <vector>

namespace {

// Stands in for the time of whoever does not finish, so 240.00 in the line can mean that nobody
// came through.
constexpr double longest = 240;  // seconds

double TimeOf(const DriverRace::Run& run) {
    return run.replay.header.didFinish ? static_cast<double>(run.replay.header.finishTime) : longest;
}

// The best of five, as each of them falls now and then.
double TimeOnBike(const LevelData& level, double bike) {
    const Engine::Application application;
    double best = longest;
    std::vector<DriverRace::Driver> drivers;
    for (const double skill : {0.8, 0.85, 0.9, 0.95, 1.0})
        drivers.push_back({.skill = skill, .courage = skill, .bike = bike});
    for (const DriverRace::Run& run : DriverRace::Ride(level, drivers)) best = std::min(best, TimeOf(run));
    return best;
}

// What he needs on most of five days.
double TimeOfMiddling(const LevelData& level, double bike) {
    const Engine::Application application;
    std::vector<DriverRace::Driver> drivers;
    for (const double skill : {0.5, 0.55, 0.6, 0.65, 0.7})
        drivers.push_back({.skill = skill, .courage = 0.6, .bike = bike});
    std::vector<double> times;
    for (const DriverRace::Run& run : DriverRace::Ride(level, drivers)) times.push_back(TimeOf(run));
    std::ranges::sort(times);
    // The third of five: with three who do not finish, this is 240.
    return times[times.size() / 2];
}

double TimeOfThrottle(const LevelData& level, double bike) {
    const Engine::Application application;
    return TimeOf(DriverRace::Ride(level, {{.bike = bike, .leans = false}}).front());
}

}  // namespace

std::string MeasurePace(const ShippedTrack& track) {
    constexpr int mostPower = 22;
    std::vector<double> times;
    for (const auto& ghost : track.level.replays)
        times.push_back(static_cast<double>(ghost->header.finishTime));
    double time = longest;
    // Twelve bikes, from 0.06 to 1. The least time so far is carried along, so 60, 62, 58 become
    // 60, 60, 58.
    for (int power = 0; power <= mostPower; power += 2)  // a better bike can be ridden as slowly
        times.push_back(time = std::min(time, TimeOnBike(track.level, 0.06 + 0.94 * power / mostPower)));
    const double bike = DriverRace::BikeOfTier(track.meta.targetBikeTier);
    times.push_back(TimeOfMiddling(track.level, bike));
    times.push_back(TimeOfThrottle(track.level, bike));
    std::string line = track.meta.id;
    // The number of columns varies with that of the replays.
    for (const double seconds : times) line += Engine::Format(Engine::Culture::invariant, ",{0:F2}", seconds);
    return line;
}
