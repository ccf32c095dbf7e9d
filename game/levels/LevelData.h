#pragma once

#include "game/levels/TrackData.h"

class Replay;
struct LevelMeta;

/// A playable level: its track and what belongs to it. All x are in metres on the course.
struct LevelData {
    /// A new level on a flat track.
    explicit LevelData(std::shared_ptr<LevelMeta> meta = nullptr);
    /// The same level without its runs, as the start of a draft.
    static LevelData CloneForDraft(const LevelData& original);

    std::shared_ptr<LevelMeta> meta;               ///< shared by all copies of the level
    TrackData trackData;                           ///< every copy has its own
    int32_t seed = 4;                              ///< of the random decoration
    std::vector<std::shared_ptr<Replay>> replays;  ///< runs that came with the level; copies share them

    /// The start line lies at the end of the start extent.
    float startLinePosition() const { return trackData.startExtentLength(); }
    /// From the start line to the finish line.
    float finishLinePosition() const;
    float finishLineWorldPosition() const { return startLinePosition() + finishLinePosition(); }
    /// The line that a racer crosses next, or crossed last, after so many laps; -1 stands for a racer who has
    /// yet to cross the start line.
    float GetNextLapLinePositionX(int completedLaps) const;
    float GetPreviousLapLinePositionX(int completedLaps) const;

    ENGINE_DESCRIBE(LevelData, (), seed, startLinePosition, finishLinePosition, trackData, replays)
};
