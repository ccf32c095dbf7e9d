/*
 * Works out where a level's lines lie from its track data: start extent, laps and lap offset.
 */
#include "game/levels/LevelData.h"

LevelData::LevelData(std::shared_ptr<LevelMeta> levelMeta) : meta(std::move(levelMeta)) {}

LevelData LevelData::CloneForDraft(const LevelData& original) {
    LevelData clone = original;
    clone.replays.clear();
    return clone;
}

float LevelData::finishLinePosition() const {
    return trackData.lapOffset + trackData.lapLength() * static_cast<float>(trackData.laps);
}

float LevelData::GetNextLapLinePositionX(int completedLaps) const {
    if (completedLaps == -1) return startLinePosition();
    // With the start line at 50, laps of 300 and an offset of 20, two completed laps of three give
    // 970, the finish line.
    return startLinePosition() + trackData.lapLength() * static_cast<float>(completedLaps + 1) +
           trackData.lapOffset;
}

float LevelData::GetPreviousLapLinePositionX(int completedLaps) const {
    return GetNextLapLinePositionX(completedLaps) - trackData.lapLength();
}
