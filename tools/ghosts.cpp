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

// Those whom a player has to beat for gold, silver and bronze. art/tracks.json has them for the levels that
// come with the game; they ride bikes of the level's tier.
struct Rivals {
    std::string id;
    int tier = 4;
    std::vector<double> rivals{1, 0.6, 0.25};  ///< their skills

    ENGINE_DESCRIBE(Rivals, (), id, tier, rivals)

    std::vector<DriverRace::Driver> drivers() const {
        std::vector<DriverRace::Driver> result;
        for (const double skill : rivals) result.push_back({.skill = skill, .bike = 0.1 + 0.13 * (tier - 1)});
        return result;
    }
};

Rivals FindRivals(const std::filesystem::path& level) {
    if (!std::filesystem::exists("art/tracks.json")) return {};
    const std::string file = level.filename().string();
    for (const auto& rivals : Engine::Json::Read<std::vector<Rivals>>(Engine::ReadFile("art/tracks.json")))
        if (file == rivals.id + ".data.qrux") return rivals;
    return {};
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
    LevelData level = LevelDataFormat::Read(nullptr, Engine::ReadFile(path));
    level.replays.clear();
    const Engine::Application application;
    for (DriverRace::Run& run : DriverRace::Ride(level, FindRivals(path).drivers()))
        if (run.replay.header.didFinish) {
            for (PlayerSnapshot& frame : run.replay.snapshots) Round(frame);
            level.replays.push_back(std::make_shared<Replay>(std::move(run.replay)));
        }
    if (level.replays.empty()) throw std::runtime_error("nobody reaches the finish");
    std::ranges::stable_sort(level.replays, {}, [](const auto& replay) { return replay->header.finishTime; });

    Engine::ReplaceFile(path, LevelDataFormat::Write(level));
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
