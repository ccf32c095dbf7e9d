#pragma once

#include "engine/data/Stream.h"
#include "game/levels/LevelData.h"

/// The ".track" files of another game: heights of one lap at even distances, and items that we do not use.
namespace BrizlTrack {

enum Version { FirstVersion = 3, ItemsFirstIntroduced = 4, SeedFirstIntroduced = 5, CurrentVersion = 5 };

struct TrackData {
    struct Item {
        int32_t type = 0;
        int32_t datasize = 0;
        std::string data;  ///< written with `datasize` bytes: cut, or filled up with zeros
        ENGINE_DESCRIBE(Item, (), type, datasize, data)
    };

    std::vector<int32_t> heights;  ///< 140 to the metre, one for every 0.2 m
    int32_t laps = 1;
    Engine::Vector2 scale{1, 0.025f};
    int32_t seed = 0;
    std::vector<Item> items;
    ENGINE_DESCRIBE(TrackData, (), laps, scale, seed, heights, items)
};

void Export(Engine::Stream& stream, const LevelData& level);
/// Writes a file from the stream's position on.
void Write(Engine::Stream& stream, const TrackData& track);

/// Reads a file from the start of the stream. A signature in front of it must name `expectedTrackFilename`.
/// What is wrong raises an Engine::FormatError or an Engine::EndOfStreamError.
TrackData Import(Engine::Stream& stream, const std::string& expectedTrackFilename = {});

}  // namespace BrizlTrack
