#include "tools/shipping/Inspection.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Format.h"
#include "game/levels/Level.h"
#include "game/levels/RivalRuns.h"
#include "game/levels/RunRules.h"
#include "game/race/DeadEnds.h"
#include "game/race/DriverRace.h"
#include "tools/Project.h"
#include "tools/shipping/Challenges.h"
#include "tools/shipping/Views.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iterator>

using namespace Engine;

namespace {

// Whoever is put back after a fall gets on with the throttle alone.
Faults FindDeadEnds(const ShippedTrack& track) {
    constexpr float spacing = 3;  // metres
    const Application application;
    auto& level = SceneObject::Create("Level").Add<Level>();
    level.SetLevelData(track.level);
    Faults faults;
    for (const double bike : {0.0, 0.25, 0.5, 0.75, 1.0}) {
        const std::vector<float> places = DeadEnds::Find(level, bike, spacing);
        if (places.empty()) continue;
        std::string list;
        for (const float place : places)
            if (const std::string metre = Format(" {0:F0}", place); !list.ends_with(metre)) list += metre;
        faults.push_back(Format("on bike {0:F2} nobody gets on from metre{1}", bike, list));
    }
    return faults;
}

// A track of the career has three runs to beat, and those of the riders whom the server brings along. All
// were ridden here.
Faults FindBadRuns(const ShippedTrack& track) {
    Faults faults;
    if (track.isOfCareer() && track.level.replays.size() != 3)
        faults.push_back(Format("there are {0} runs to beat", track.level.replays.size()));
    RivalRuns::Runs runs = track.level.replays;
    const RunRules rules(track.level);
    try {
        if (track.isOfCareer())
            std::ranges::copy(
                RivalRuns::Read(ReadFile(InProject("assets/data") / RivalRuns::FileOf(track.meta.id))),
                std::back_inserter(runs));
        for (const auto& run : runs) rules.RequireRidden(*run);
    } catch (const std::exception& error) {
        faults.emplace_back(error.what());
    }
    return faults;
}

int CountWins(const std::vector<DriverRace::Run>& runs, const Replay& rival) {
    return static_cast<int>(std::ranges::count_if(runs, [&](const DriverRace::Run& run) {
        return run.replay.header.didFinish && run.replay.header.finishTime < rival.header.finishTime;
    }));
}

// From the fourth track on who only holds the throttle falls. On a few bikes he comes through all the same,
// by a hair: that is luck, and can happen anywhere.
Faults FindEasyWins(const ShippedTrack& track) {
    constexpr int races = 11, mostLucky = 3;
    constexpr double nearby = 0.04;  // of all that parts can make of a bike
    const bool isForBeginners = track.zone == 1 && track.number < 4;
    if (isForBeginners || track.level.replays.empty()) return {};
    const Application application;
    std::vector<DriverRace::Driver> drivers;
    for (int race = 0; race < races; ++race)
        drivers.push_back({.bike = DriverRace::BikeOfTier(track.meta.targetBikeTier) +
                                   std::lerp(-nearby, nearby, race / (races - 1.0)),
                           .leans = false});
    const auto& rivals = track.level.replays;
    const int wins =
        CountWins(DriverRace::Ride(track.level, drivers), track.isBoss() ? *rivals.front() : *rivals.back());
    if (wins <= mostLucky) return {};
    return {Format("{0} of {1} riders win who only hold the throttle", wins, races)};
}

// Riders who hold back win this often against the boss, on a bike that is so many tiers better than those of
// his zone. They trust it as they trusted the one before, so they ride faster on it.
int CountCarefulWins(const ShippedTrack& track, int tiersMore) {
    constexpr double courageForTier = 0.034;
    const Application application;
    std::vector<DriverRace::Driver> drivers;
    for (const double courage : {0.56, 0.58, 0.6, 0.62, 0.64, 0.66})
        for (const double skill : {0.3, 0.4, 0.5, 0.6})
            drivers.push_back({.skill = skill,
                               .courage = courage + courageForTier * tiersMore,
                               .bike = DriverRace::BikeOfTier(track.meta.targetBikeTier + tiersMore)});
    return CountWins(DriverRace::Ride(track.level, drivers), *track.level.replays.front());
}

// A boss can be beaten with care, and a better bike is a way to do it.
Faults FindWalls(const ShippedTrack& track) {
    constexpr int fewest = 8, more = 4;  // of 24 races
    if (!track.isBoss() || track.level.replays.empty()) return {};
    const int wins = CountCarefulWins(track, 0), winsOnBetter = CountCarefulWins(track, 1);
    std::printf("%s: careful riders win %d of 24 races, %d on bikes of the next tier\n",
                track.meta.id.c_str(), wins, winsOnBetter);
    std::fflush(stdout);
    if (wins >= fewest && winsOnBetter >= std::min(wins + more, 24)) return {};
    return {"careful riders do not beat the boss often enough"};
}

struct Rule {
    Faults (*find)(const ShippedTrack&);
    bool isForCareer;  ///< else for every track that comes with the game
};

constexpr Rule rules[] = {{FindDeadEnds, false}, {FindBadRuns, false}, {FindEasyWins, true},
                          {FindWalls, true},     {FindBadViews, true}, {FindHopelessChallenges, true}};

}  // namespace

bool Passes(const std::filesystem::path& level) {
    const ShippedTrack track(level);
    bool passes = true;
    for (const Rule& rule : rules) {
        if (rule.isForCareer && !track.isOfCareer()) continue;
        for (const std::string& fault : rule.find(track)) {
            std::printf("%s: %s\n", track.meta.id.c_str(), fault.c_str());
            std::fflush(stdout);
            passes = false;
        }
    }
    return passes;
}
