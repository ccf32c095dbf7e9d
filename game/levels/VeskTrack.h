#pragma once

#include "engine/data/Stream.h"
#include "game/levels/LevelData.h"

#include <optional>

/// The ".trk" files of another game: heights of one lap at even distances. A signature with the file's name
/// may stand in front; we do not write one.
namespace VeskTrack {

/// Announces a signature, also in ".track" files.
constexpr int32_t securitySignedMagic = 0x5169ED01;

struct TrkTrack {
    std::vector<int32_t> heights;   ///< 140 to the metre, one for every 1 / 1.8 m
    std::vector<int32_t> features;  ///< one for every height; we write 0 and know no other
    int32_t laps = 0;
    ENGINE_DESCRIBE(TrkTrack, (), laps, heights, features)
};

void Export(Engine::Stream& stream, const LevelData& level);

/// Reads a file from the stream's position on. A signature must name the expected file, if one is given. What
/// is wrong raises an Engine::FormatError or an Engine::EndOfStreamError.
TrkTrack Import(Engine::Stream& stream, const std::optional<std::string>& expectedFilename = {});

/// The heights of one lap in these files' unit, with a distance in metres between them.
std::vector<int32_t> SampleHeights(const TrackData& track, float step);

}  // namespace VeskTrack
