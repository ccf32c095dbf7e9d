#include "tools/shipping/Ghosts.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/RivalRuns.h"
#include "game/race/DriverRace.h"
#include "tools/Project.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iterator>
#include <span>
#include <utility>

namespace {

// What a player has to beat for gold, silver and bronze. art/tracks.json has it for the levels that come with
// the game.
struct Goals {
    std::string id;
    int tier = 4;
    std::vector<float> medals;  ///< seconds

    ENGINE_DESCRIBE(Goals, (), id, tier, medals)
};

// The RivalRuns of a level fit its ghosts. So those of a copy would fit nothing.
Goals FindGoals(const std::filesystem::path& level) {
    const std::string file = level.filename().string();
    for (const auto& goals :
         Engine::Json::Read<std::vector<Goals>>(Engine::ReadFile(InProject("art/tracks.json")))) {
        if (file != goals.id + ".data.qrux") continue;
        std::error_code error;
        if (equivalent(level, InProject("assets/data/Levels/Data") / file, error)) return goals;
        throw std::runtime_error("the game has a level of this name, which is another file");
    }
    return {};
}

float TimeOf(const Replay& run) {
    return run.header.finishTime;
}

// How much of the way he flies.
double FlightOf(const Replay& run) {
    const auto flies = [](const PlayerSnapshot& frame) {
        return !frame.hasWheelContact() && !frame.hasCrossedFinishLine;
    };
    return static_cast<double>(std::ranges::count_if(run.snapshots, flies)) /
           static_cast<double>(run.snapshots.size());
}

// The runs without a fall, the fastest first, and only one for each time that players can read.
std::vector<Replay> RideWell(const LevelData& level, const std::vector<DriverRace::Driver>& drivers) {
    std::vector<Replay> runs;
    for (DriverRace::Run& run : DriverRace::Ride(level, drivers))
        if (run.replay.header.didFinish && run.crashes == 0) runs.push_back(std::move(run.replay));
    std::ranges::stable_sort(runs, {}, TimeOf);
    const auto same =
        std::ranges::unique(runs, {}, [](const Replay& run) { return std::lround(TimeOf(run) * 1000); });
    runs.erase(same.begin(), same.end());
    return runs;
}

// Lets drivers of all skills and tempers ride on bikes of the level's tier. On the first tracks nobody is
// faster than who only holds the throttle, and those who do not dare much come in, too.
std::vector<Replay> RideAll(const Goals& goals, const LevelData& level) {
    const bool isEasy = goals.tier == 1;
    const int tempers = goals.medals.empty() ? 4 : isEasy ? 25 : 17;
    const double least = isEasy ? 0 : 0.3, bike = DriverRace::BikeOfTier(goals.tier);
    std::vector<DriverRace::Driver> drivers;
    for (int temper = 0; temper < tempers; ++temper) {
        const double courage = std::lerp(1, least, temper / (tempers - 1.0));
        for (const double skill : {1.0, 0.6, 0.2})
            drivers.push_back({.skill = skill, .courage = courage, .bike = bike});
        if (isEasy) drivers.push_back({.courage = courage, .bike = bike, .leans = false});
    }
    return RideWell(level, drivers);
}

// Whoever leads the world has the best bike, and knows how fast he can ride there.
Replay RideAsLeader(const LevelData& level) {
    std::vector<DriverRace::Driver> drivers{{.bike = 1, .leans = false}};
    for (const double courage : {1.0, 0.9, 0.8, 0.7, 0.6})
        for (const double skill : {1.0, 0.8})
            drivers.push_back({.skill = skill, .courage = courage, .bike = 1});
    std::vector<Replay> runs = RideWell(level, drivers);
    if (runs.empty()) throw std::runtime_error("nobody rides there without a fall on the best bike");
    return std::move(runs.front());
}

// Of those that take longer than the fastest that is allowed.
Replay TakeNearest(std::vector<Replay>& runs, float time, float fastest = 0) {
    const auto first = std::ranges::lower_bound(runs, fastest, {}, TimeOf);
    const auto nearest = std::ranges::min_element(
        first, runs.end(), {}, [&](const Replay& run) { return std::abs(TimeOf(run) - time); });
    if (nearest == runs.end()) throw std::runtime_error("too few reach the finish without a fall");
    Replay run = std::move(*nearest);
    runs.erase(nearest);
    return run;
}

// Takes out those who come near to the goals: a good one, a middling one and a weak one where there are none.
// Of those who are as near as the others the second flies most and the third least, so that they take
// different lines.
std::vector<Replay> ChooseGhosts(std::vector<Replay>& runs, const Goals& goals) {
    constexpr float near = 0.15f;  // seconds
    std::vector<Replay> chosen;
    for (size_t i = 0; i < 3 && !runs.empty(); ++i) {
        const float wanted = i < goals.medals.size() ? goals.medals[i] : TimeOf(runs[runs.size() * i / 3]);
        const auto distance = [&](const Replay& run) {
            return std::max(std::abs(TimeOf(run) - wanted), near);
        };
        const auto best = std::ranges::min_element(runs, {}, [&](const Replay& run) {
            return std::pair(distance(run), i == 0 ? 0 : i == 1 ? -FlightOf(run) : FlightOf(run));
        });
        chosen.push_back(std::move(*best));
        runs.erase(best);
    }
    return chosen;
}

// Those who race in versus: one who is a little faster than a middling player at his best, one who is a
// little slower, and what both ride before. There are as many as fit into a match, and one more.
std::vector<Replay> TakeVersusRuns(std::vector<Replay>& runs, const Goals& goals, const LevelData& level) {
    constexpr float matchTime = 120, pause = 4;  // seconds
    constexpr int days = 8;                      // on some he rides better
    constexpr std::array<float, 4> shares{0.988f, 1.012f, 1.035f, 1.06f};
    std::vector<DriverRace::Driver> drivers;
    for (int day = 0; day < days; ++day)
        drivers.push_back(
            {.skill = 0.5 + 0.05 * day, .courage = 0.6, .bike = DriverRace::BikeOfTier(goals.tier)});
    std::vector<float> times;
    for (const DriverRace::Run& run : DriverRace::Ride(level, drivers))
        if (run.replay.header.didFinish) times.push_back(TimeOf(run.replay));
    if (times.empty()) throw std::runtime_error("a middling player does not reach the finish");
    std::ranges::sort(times);
    const auto count = std::max<size_t>(static_cast<size_t>(matchTime / (times.front() + pause)), 1);
    const float best = times[times.size() / (count + 1)];

    std::vector<Replay> chosen;
    for (const float share : std::span(shares).first(std::min(count + 1, shares.size())))
        chosen.push_back(TakeNearest(runs, best * share));
    std::ranges::stable_sort(chosen, {}, TimeOf);
    return chosen;
}

// Rounds what nobody sees, so that the files pack well.
void Round(float& value, float stepsPerUnit) {
    value = std::round(value * stepsPerUnit) / stepsPerUnit;
}

void Round(Engine::Vector2& position, Engine::Vector2& velocity) {
    for (int axis = 0; axis < 2; ++axis) Round(position[axis], 512), Round(velocity[axis], 32);
}

void Round(PlayerSnapshot& frame) {
    for (PlayerSnapshot::Body* body : {&frame.bike.frame, &frame.rider}) {
        Round(body->position, body->velocity);
        Round(body->angle, 16);
        Round(body->angularVelocity, 16);
    }
    for (PlayerSnapshot::Bike::Wheel* wheel : {&frame.bike.rearWheel, &frame.bike.frontWheel}) {
        Round(wheel->position, wheel->velocity);
        Round(wheel->angularVelocity, 16);
        Round(wheel->contactAngle, 4);
    }
    for (int axis = 0; axis < 2; ++axis) Round(frame.centerOfMass[axis], 128);
}

std::vector<std::shared_ptr<Replay>> Pack(std::vector<Replay> runs) {
    std::vector<std::shared_ptr<Replay>> packed;
    for (Replay& run : runs) {
        for (PlayerSnapshot& frame : run.snapshots) Round(frame);
        packed.push_back(std::make_shared<Replay>(std::move(run)));
    }
    return packed;
}

}  // namespace

void RecordGhosts(const std::filesystem::path& path) {
    LevelData level = LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(path));
    level.replays.clear();
    const Engine::Application application;
    const Goals goals = FindGoals(path);
    std::vector<Replay> runs = RideAll(goals, level);
    if (runs.empty()) throw std::runtime_error("nobody reaches the finish without a fall");
    level.replays = Pack(ChooseGhosts(runs, goals));
    std::ranges::stable_sort(level.replays, {}, [](const auto& replay) { return replay->header.finishTime; });
    std::vector<Replay> rivals;
    if (!goals.id.empty()) {
        constexpr float nearest = 0.4f, distance = 0.8f;  // seconds behind the slowest ghost
        const float slowest = level.replays.back()->header.finishTime;
        rivals.push_back(RideAsLeader(level));
        rivals.push_back(TakeNearest(runs, slowest + distance, slowest + nearest));
        std::ranges::move(TakeVersusRuns(runs, goals, level), std::back_inserter(rivals));
    }

    Engine::ReplaceFile(path, LevelDataFormat::WriteShipped(level));
    if (!rivals.empty())
        Engine::ReplaceFile(InProject("assets/data") / RivalRuns::FileOf(goals.id),
                            RivalRuns::Write(Pack(rivals)));
    std::printf("%s:", path.c_str());
    for (const auto& replay : level.replays)
        std::printf(" %.3f s", static_cast<double>(replay->header.finishTime));
    for (const Replay& rival : rivals) std::printf(", rival %.3f s", static_cast<double>(TimeOf(rival)));
    std::puts("");
}
