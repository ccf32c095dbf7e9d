// ./tool track make DIR: writes a small set of level, replay and export files.
// ./tool track show FILE: prints such a file as JSON; says in one line what is wrong with a broken one.
// ./tool track generate SEED [FILE]: makes a new track; prints it or writes it as a level file.

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/levels/BrizlTrack.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/TrackGenerator.h"
#include "game/levels/VeskTrack.h"
#include "game/simulation/Replay.h"
#include "tools/Project.h"
#include "tools/Tool.h"

#include <algorithm>
#include <iostream>

using Engine::MemoryStream;

namespace {

// Starts the output at the first brace, so whatever Write puts ahead of the object is left out.
// The value has to come out as a JSON object: with no brace in the text, find gives npos and
// substr throws.
template <class T>
void Print(const T& value) {
    const std::string text = Engine::Json::Write(value, Engine::Json::Dialect::File);
    std::cout << text.substr(text.find('{')) << '\n';
}

// A run over the first seconds of a level.
Replay Ride(const LevelData& level) {
    Replay::Equipment equipment;
    for (const BikePartType type : Engine::ValuesOf<BikePartType>())
        equipment.bike.bikePartsIds[type] = "basic_" + Engine::NameOf(type);
    for (const RiderGearType type : Engine::ValuesOf<RiderGearType>())
        if (type != RiderGearType::Set) equipment.rider.riderGearDecal[type] = "plain";

    Replay replay(level.startLinePosition(), equipment);
    // The ten negative steps are clamped to time 0 and record the bike as stuck in the gate; steps
    // 0 to 60 then cover one second. With x = 6 * t * t - 1.5 the ride starts at -1.5, reaches 0
    // at t = 0.5, which is step 30 and where the lap turns from -1 to 0, and ends at 4.5.
    for (int step = -10; step <= 60; ++step) {
        const float time = static_cast<float>(std::max(step, 0)) / 60, x = 6 * time * time - 1.5f;
        PlayerSnapshot snapshot;
        snapshot.timestamp = time;
        snapshot.isStuckInStartGate = step < 0;
        snapshot.startGateAngle = 40;
        snapshot.lap = x < 0 ? -1 : 0;
        snapshot.input.throttle = true;
        snapshot.hasRearWheelContact = snapshot.hasFrontWheelContact = true;
        // Puts each body at its own height above the ground right below it, so wheels, frame and
        // rider follow the elevation separately. The speed 12 * t is the derivative of 6 * t * t
        // and has to change together with it; its vertical part stays 0 on slopes too.
        const auto place = [&](auto& body, float offset, float height) {
            body.position = {x + offset, level.trackData.GetElevation(x + offset) + height};
            body.velocity = {12 * time, 0};
        };
        place(snapshot.bike.frame, -0.7f, 0.6f);
        place(snapshot.bike.rearWheel, -1.4f, 0.36f);
        place(snapshot.bike.frontWheel, 0, 0.36f);
        place(snapshot.rider, -0.9f, 1);
        snapshot.centerOfMass = snapshot.bike.frame.position;
        replay.Record(snapshot, time);
    }
    replay.FinalizeReplay(0, false);
    return replay;
}

// Level files carry the heights of the whole course.
void AddCache(LevelData& level, float step) {
    level.trackData.AddExtents();
    level.trackData.BuildCache(step);
}

void Make(const std::filesystem::path& folder) {
    using Kind = TrackObstacle::Kind;
    LevelData level;
    level.trackData = TrackGenerator::Build({{Kind::Straight, 10, 0, TrackMaterial::Dirt},
                                             {Kind::Hill, 10, 1, TrackMaterial::Sand},
                                             {Kind::Whoops, 10, 0.4f, TrackMaterial::Mud},
                                             {Kind::Straight, 5, 0, TrackMaterial::Void}},
                                            3);
    const Replay run = Ride(level);
    // The level gets a copy, since the run is also serialized on its own further down.
    level.replays.push_back(std::make_shared<Replay>(run));

    // The writer fills a stream in memory first, and the file is replaced only once it has
    // returned. When a writer throws, a file from an earlier call stays as it was and its path is
    // not printed.
    const auto write = [&](const char* name, auto writeFile) {
        MemoryStream stream;
        writeFile(stream);
        Engine::ReplaceFile(folder / name, stream.content);
        std::cout << (folder / name).string() << '\n';
    };
    write("track.trk", [&](auto& stream) { VeskTrack::Export(stream, level); });
    write("track.track", [&](auto& stream) { BrizlTrack::Export(stream, level); });
    write("run.replay", [&](auto& stream) { stream.content = run.Serialize(); });

    // Comes after the two exports, so they get the track before extents and cache are added; the
    // level file gets it with both.
    AddCache(level, 1);
    write("level.data.qrux", [&](auto& stream) { LevelDataFormat::Write(level, stream); });
}

void Show(const std::filesystem::path& path) {
    MemoryStream stream(Engine::ReadFile(path));
    // The two export formats are told by their extension alone, other files by their content: a
    // brace within the first six bytes means a replay, anything else is read as a level. Content
    // shorter than six bytes is no problem for substr, which takes what there is.
    if (path.extension() == ".trk")
        Print(VeskTrack::Import(stream));
    else if (path.extension() == ".track")
        Print(BrizlTrack::Import(stream));
    else if (stream.content.substr(0, 6).find('{') != std::string::npos)  // the header of a replay is a text
        Print(Replay(stream.content, 0));
    else
        Print(LevelDataFormat::ReadShipped(nullptr, stream.content));
}

void Generate(uint64_t seed, const char* path) {
    LevelData level;
    level.trackData = TrackGenerator(seed).Generate({});
    // The printed track has not gone through AddCache; that happens only on the way to a file.
    if (!path) return Print(level.trackData);
    AddCache(level, 0.2f);
    MemoryStream stream;
    LevelDataFormat::Write(level, stream);
    Engine::ReplaceFile(path, stream.content);
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    // With fewer than three arguments the command stays empty and ends in the usage message. So
    // arguments[2], which fail reads, exists wherever fail is called.
    const std::string command = argumentCount > 2 ? arguments[1] : "";
    // What the reader of a broken file logs belongs into the one line that says what is wrong.
    std::string warning;
    Engine::Log::SetSilent(true);
    // Each entry overwrites the one before, so with several messages the last one is reported.
    Engine::Log::SetCallback([&](const Engine::Log::Entry& entry) { warning = entry.message; });
    const auto fail = [&](std::string problem) {
        std::replace(problem.begin(), problem.end(), '\n', ' ');
        std::cerr << arguments[2] << ": " << problem << '\n';
        return 1;
    };
    try {
        if (command == "make" && argumentCount == 3) {
            Make(arguments[2]);
        } else if (command == "show" && argumentCount == 3) {
            Show(LevelFile(arguments[2]));
        } else if (command == "generate" && argumentCount <= 4) {
            Generate(NumberOf<uint64_t>(arguments[2]), argumentCount == 4 ? arguments[3] : nullptr);
        } else {
            throw Misuse("usage: ./tool track make DIR | show FILE | generate SEED [FILE]");
        }
    } catch (const Misuse&) {
        // Wrong usage goes on to the caller instead of being reported as a broken file. Handlers
        // are tried in order, so this one has to stand before the general one.
        throw;
    } catch (const std::exception& error) {
        return fail(error.what() + (warning.empty() ? "" : " (" + warning + ")"));
    }
    // A message logged without an exception counts as a failure too: the output has been written
    // by then, but the exit code is 1.
    return warning.empty() ? 0 : fail(warning);
}
