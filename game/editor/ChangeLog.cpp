/*
 * Keeps each edit together with the points that the track does not have at the moment. Swap
 * exchanges the two, so applying, undoing and redoing are one operation, and Step only moves the
 * entry to the other stack. Do tries the edit on a copy, so a refused one leaves track and stacks
 * alone.
 */
#include "game/editor/ChangeLog.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>

using Engine::Vector3;

namespace LevelEditor {

namespace {

constexpr float farthest = 10'000;  // metres from the start, up or along: a lap that still takes hours

bool CanBeRidden(const TrackData& track) {
    // Not-a-number is no such place either.
    const auto isPlace = [](const Vector3& v) {
        return std::abs(v.x) <= farthest && std::abs(v.y) <= farthest;
    };
    const auto isSound = [&](const auto& point) {
        return isPlace(point->position) && isPlace(point->controlLocalLeft) &&
               isPlace(point->controlLocalRight);
    };
    // Points with the same x pass as sorted.
    return std::ranges::all_of(track.points, isSound) &&
           std::ranges::is_sorted(track.points, {}, [](const auto& point) { return point->position.x; });
}

}  // namespace

void ChangeLog::Entry::Swap(TrackData& track) {
    std::swap(track.points, otherPoints);
    // The finish stays where the player has put it since.
    if (track.lapOffset == lapOffset) track.lapOffset = otherLapOffset;
    // After an edit that took the finish from 5 to 3, lapOffset is 3 here. A finish since put at 4
    // differs from it and so survives the undo.
    std::swap(lapOffset, otherLapOffset);
    const float farthestFinish = TrackData::maxLapOffset * track.lapLength();
    track.lapOffset = std::clamp(track.lapOffset, -farthestFinish, farthestFinish);
    track.InvalidateCache();
}

const ChangeLog::Entry* ChangeLog::Do(TrackData& track, Change change, SculptToolType tool) {
    TrackData edited = track;
    change.DoOnTrackData(edited);
    const Vector3 offset = -edited.points.front()->position;
    for (const auto& point : edited.points) point->position += offset;
    // Moving it may have rounded a metre down.
    Vector3& end = edited.points.back()->position;
    end.x = std::max(end.x, TrackData::minTrackLength);
    if (!CanBeRidden(edited)) {
        Engine::Log::Warning("An edit was left out, since nobody could ride the track");
        return nullptr;
    }
    // areaBefore is not moved: it is used after an undo, when the lap lies where it did before.
    change.clipAfter.OffsetPosition(offset);

    Entry entry;
    entry.change = std::move(change);
    entry.tool = tool;
    entry.startOffset = offset;
    // Filled in as if the edit were undone, so that Swap applies it.
    entry.otherPoints = std::move(edited.points);
    entry.lapOffset = track.lapOffset;
    entry.otherLapOffset = edited.lapOffset;
    entry.Swap(track);
    redoStack.clear();
    undoStack.push_back(std::move(entry));
    return &undoStack.back();
}

// The pointer returned may dangle once either stack changes again.
const ChangeLog::Entry* ChangeLog::Step(TrackData& track, std::vector<Entry>& from, std::vector<Entry>& to) {
    if (from.empty()) return nullptr;
    to.push_back(std::move(from.back()));
    from.pop_back();
    to.back().Swap(track);
    return &to.back();
}

void ChangeLog::Clear() {
    undoStack.clear();
    redoStack.clear();
}

}  // namespace LevelEditor
