// ./tool rivals [RACES]: lets a player of middling skill race so many times, 200 by default, on the levels
// that come with the game, and prints how near his rivals of the career were, which places he took, how often
// he fell and how much of the time he flew.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"
#include "game/race/DriverRace.h"
#include "tools/Project.h"
#include "tools/Tool.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace {

struct Track {
    std::string id;
    int tier = 1;

    ENGINE_DESCRIBE(Track, (), id, tier)
};

struct Figures {
    std::array<std::vector<float>, 3> gaps;  ///< metres to the nearest rival at each third of each race
    std::array<int, 4> places{};
    int crashes = 0, unfinished = 0;
    size_t frames = 0, framesInAir = 0;

    void Add(const LevelData& level, const DriverRace::Run& run);
    void Print();
};

// A racer is where his front wheel is along x; differences in height do not count.
float PlaceOf(const PlayerSnapshot& racer) {
    return racer.bike.frontWheel.position.x;
}

void Figures::Add(const LevelData& level, const DriverRace::Run& run) {
    crashes += run.crashes;
    const Replay& own = run.replay;
    // A run without a finish adds only its crashes and one to unfinished. Places, gaps and frames
    // come from finished runs alone.
    if (!own.header.didFinish) return void(++unfinished);
    const auto isFaster = [&](const auto& rival) { return rival->header.finishTime < own.header.finishTime; };
    // The number of faster rivals is the index: with none faster it is places[0], the first place.
    // Equal times leave the player ahead. Four entries mean that a level can have three replays at
    // most.
    ++places[static_cast<size_t>(std::ranges::count_if(level.replays, isFaster))];

    size_t third = 0;
    for (const PlayerSnapshot& frame : own.snapshots) {
        if (frame.hasCrossedFinishLine) break;
        ++frames;
        framesInAir += !frame.hasWheelContact();
        // Dividing by 3.05 instead of 3 puts the last mark before the finish: with the line at 305
        // the marks are 100, 200 and 300. The next would be 400, beyond the line.
        if (PlaceOf(frame) < level.finishLinePosition() * static_cast<float>(third + 1) / 3.05f) continue;
        // The rivals are played to the timestamp of this frame, so the gap is that of the same
        // moment. Without rivals it stays infinite.
        float nearest = INFINITY;
        for (const auto& rival : level.replays)
            nearest = std::min(nearest, std::abs(PlaceOf(rival->Play(frame.timestamp)) - PlaceOf(frame)));
        if (third < 3) gaps[third++].push_back(nearest);
    }
}

void Figures::Print() {
    for (size_t third = 0; third < gaps.size(); ++third) {
        auto& gap = gaps[third];
        if (gap.empty()) continue;
        // The median is the middle entry of the sorted gaps; of four it is the third smallest.
        std::ranges::sort(gap);
        const auto near = std::ranges::count_if(gap, [](float metres) { return metres <= 5; });
        std::printf("third %zu: nearest rival %.1f m away (median), within 5 m in %.0f%% of the races\n",
                    third + 1, static_cast<double>(gap[gap.size() / 2]),
                    100.0 * static_cast<double>(near) / static_cast<double>(gap.size()));
    }
    std::printf("places 1 to 4: %d %d %d %d, not finished: %d\n", places[0], places[1], places[2], places[3],
                unfinished);
    // Without a finished run frames is 0, and max turns the division into 0 / 1.
    std::printf("crashes: %d, in the air: %.0f%% of the time\n", crashes,
                100.0 * static_cast<double>(framesInAir) / static_cast<double>(std::max<size_t>(frames, 1)));
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 0, 1);
    const auto races = argumentCount > 1 ? NumberOf<size_t>(arguments[1]) : 200;
    Engine::Log::SetQuiet(true);
    const auto tracks =
        Engine::Json::Read<std::vector<Track>>(Engine::ReadFile(InProject("art/tracks.json")));
    Figures figures;
    for (size_t i = 0; i < tracks.size(); ++i) {
        const Engine::Application application;
        const LevelData level =
            LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(LevelFile(tracks[i].id)));
        std::vector<DriverRace::Driver> riders;
        // Deals the races out in turn: with 5 races and 3 tracks, track 0 gets races 0 and 3,
        // track 1 gets 1 and 4, track 2 gets 2. The first rider on a track has skill 0.5, the next
        // 0.55.
        for (size_t race = i; race < races; race += tracks.size())
            riders.push_back({.skill = 0.5 + 0.05 * static_cast<double>(riders.size()),
                              .courage = 0.6,
                              .bike = DriverRace::BikeOfTier(tracks[i].tier)});
        // When one track gets no race, the tracks after it get none either.
        if (riders.empty()) break;
        for (const DriverRace::Run& run : DriverRace::Ride(level, riders)) figures.Add(level, run);
    }
    figures.Print();
    return 0;
}
