// ./tool ghosts LEVEL...: lets computer drivers race on each level and stores their runs in its file, the
// fastest first.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"
#include "game/race/DriverRace.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace {

// What a player has to beat for gold, silver and bronze. art/tracks.json has it for the levels that come with
// the game.
struct Goals {
    std::string id;
    int tier = 4;
    std::vector<float> medals;  ///< seconds

    ENGINE_DESCRIBE(Goals, (), id, tier, medals)
};

Goals FindGoals(const std::filesystem::path& level) {
    if (!std::filesystem::exists("art/tracks.json")) return {};
    const std::string file = level.filename().string();
    for (const auto& goals : Engine::Json::Read<std::vector<Goals>>(Engine::ReadFile("art/tracks.json")))
        if (file == goals.id + ".data.qrux") return goals;
    return {};
}

// Lets drivers of all skills ride on bikes of the level's tier, and keeps those without a fall who come
// nearest to the goals: a good one, a middling one and a weak one where there are none.
std::vector<Replay> RideFor(const Goals& goals, const LevelData& level) {
    const int count = goals.medals.empty() ? 5 : 81;
    std::vector<DriverRace::Driver> drivers;
    for (int i = 0; i < count; ++i)
        drivers.push_back({.skill = 1 - i / (count - 1.0), .bike = 0.1 + 0.13 * (goals.tier - 1)});
    std::vector<DriverRace::Run> runs = DriverRace::Ride(level, drivers);
    std::erase_if(runs, [](const auto& run) { return !run.replay.header.didFinish || run.crashes > 0; });
    const auto timeOf = [](const DriverRace::Run& run) { return run.replay.header.finishTime; };
    std::ranges::stable_sort(runs, {}, timeOf);

    std::vector<Replay> chosen;
    for (size_t i = 0; i < 3 && !runs.empty(); ++i) {
        const float wanted = i < goals.medals.size() ? goals.medals[i] : timeOf(runs[runs.size() * i / 3]);
        const auto nearest = std::ranges::min_element(
            runs, {}, [&](const auto& run) { return std::abs(timeOf(run) - wanted); });
        chosen.push_back(std::move(nearest->replay));
        runs.erase(nearest);
    }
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

void Record(const char* path) {
    LevelData level = LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(path));
    level.replays.clear();
    const Engine::Application application;
    for (Replay& run : RideFor(FindGoals(path), level)) {
        for (PlayerSnapshot& frame : run.snapshots) Round(frame);
        level.replays.push_back(std::make_shared<Replay>(std::move(run)));
    }
    if (level.replays.empty()) throw std::runtime_error("nobody reaches the finish without a fall");
    std::ranges::stable_sort(level.replays, {}, [](const auto& replay) { return replay->header.finishTime; });

    Engine::ReplaceFile(path, LevelDataFormat::WriteShipped(level));
    std::printf("%s:", path);
    for (const auto& replay : level.replays)
        std::printf(" %.3f s", static_cast<double>(replay->header.finishTime));
    std::puts("");
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount < 2) {
        std::fputs("usage: ./tool ghosts LEVEL...\n", stderr);
        return 2;
    }
    Engine::Log::SetQuiet(true);
    int status = 0;
    for (int i = 1; i < argumentCount; ++i) {
        try {
            Record(arguments[i]);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s: %s\n", arguments[i], error.what());
            status = 1;
        }
    }
    return status;
}
