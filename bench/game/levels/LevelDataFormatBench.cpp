/*
 * Measures two costs of a level: reading it from its binary form, with and without replays, and
 * building the cache of its track. The file is written to memory beforehand, so neither the disk
 * nor the writing counts.
 */
#include "engine/data/BinaryWriter.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/TrackGenerator.h"
#include "game/simulation/Replay.h"

#include <benchmark/benchmark.h>

namespace {

// A level of three laps with its cache and some runs of a minute each.
std::string LevelFile(int64_t replayCount) {
    LevelData level;
    level.trackData = TrackGenerator(1).Generate({});
    level.trackData.laps = 3;
    level.trackData.AddExtents();
    level.trackData.BuildCache(0.2f);
    const auto replay = std::make_shared<Replay>(0);
    // 1800 snapshots for a minute are 30 a second.
    replay->snapshots.resize(1800);
    // All entries point to the same replay, so only one is kept in memory here.
    level.replays.assign(replayCount, replay);
    Engine::MemoryStream stream;
    LevelDataFormat::Write(level, stream);
    return stream.content;
}

void ReadLevel(benchmark::State& state) {
    Engine::MemoryStream stream(LevelFile(state.range(0)));
    for (auto _ : state) benchmark::DoNotOptimize(LevelDataFormat::Read(nullptr, stream));
    // Shows how large the file is, to set the time against it.
    state.counters["bytes"] = static_cast<double>(stream.content.size());
}
BENCHMARK(ReadLevel)->ArgName("replays")->Arg(0)->Arg(3)->Unit(benchmark::kMillisecond);

void BuildTrackCache(benchmark::State& state) {
    TrackData track = TrackGenerator(1).Generate({});
    track.laps = 3;
    track.AddExtents();
    // Builds the cache of the same track over and over, so later rounds start with one already
    // there.
    for (auto _ : state) track.BuildCache(0.2f);
}
BENCHMARK(BuildTrackCache)->Unit(benchmark::kMillisecond);

}  // namespace
