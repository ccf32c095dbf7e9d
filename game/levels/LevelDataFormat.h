#pragma once

#include "engine/data/Stream.h"
#include "game/levels/LevelData.h"

/// Level files: shipped levels, drafts, downloads and uploads. A file starts with a magic number, a version
/// and the positions of its sections; a position of 0 says that there is no such section:
///
/// - level: seed
/// - track: laps, lap offset, the points of the lap without extents
/// - replays: the level's runs, one after the other
/// - track cache: the course with extents, sampled at a fixed step
///
/// All older versions are read, and files whose integers are byte-swapped.
namespace LevelDataFormat {

enum Version {
    FirstVersion,
    ObsoleteVersion1,
    ObsoleteVersion2,
    ObsoleteVersion3,
    LatestVersion = ObsoleteVersion3
};

/// Reads a level; whatever the file lacks stays as in a new level. A cache that does not fit the track is
/// left out, and so are replays from the first broken one on. Everything else that is wrong raises an
/// Engine::FormatError or an Engine::EndOfStreamError.
LevelData Read(std::shared_ptr<LevelMeta> meta, Engine::Stream& stream);
LevelData Read(std::shared_ptr<LevelMeta> meta, std::string bytes);

/// Reads a file that comes with the game, which is packed, or any other.
LevelData ReadShipped(std::shared_ptr<LevelMeta> meta, std::string bytes);

/// Writes a level into an empty stream.
void Write(const LevelData& level, Engine::Stream& stream);
/// The bytes of its file.
std::string Write(const LevelData& level);
/// The same packed: the level without its runs as one record, then the runs.
std::string WriteShipped(const LevelData& level);

}  // namespace LevelDataFormat
