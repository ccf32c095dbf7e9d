/*
 * Keeps the selected stretch as a rectangle on the lap. Its width comes from the player's edges,
 * snapped to the grid, and its height is measured on a track that the caller hands in, so it has
 * to be fitted again when that track changes.
 */
#include "game/editor/TrackSelection.h"

#include "game/editor/TrackClip.h"
#include "game/levels/Level.h"

#include <algorithm>

namespace LevelEditor {

void TrackSelection::Select(const Engine::Rect& area) {
    ownArea = area;
    isSelected = true;
}

void TrackSelection::Select(float left, float right, const TrackData& track) {
    left = Level::SnapToGridPositionX(left);
    // A right edge left of the left one gives a width of 0, not a negative one.
    Select({left, 0, std::max(0.0f, Level::SnapToGridPositionX(right) - left), 0});
    FitHeight(track);
}

void TrackSelection::FitHeight(const TrackData& track) {
    // A finger may drag a selection over kilometres.
    const float step = std::max(Level::vertexSpacing, ownArea.width / 500);
    // The loop stops short of the right edge, so that is measured first. This also gives a stretch
    // without width its height.
    float bottom = track.GetElevation(right()), top = bottom;
    for (float x = left(); x < right(); x += step) {
        const float height = track.GetElevation(x);
        bottom = std::min(bottom, height);
        top = std::max(top, height);
    }
    ownArea.y = bottom;
    ownArea.height = top - bottom;
}

// Resets the lap and the area too.
void TrackSelection::Deselect() {
    *this = {};
}

void TrackSelection::Offset(const Engine::Vector3& offset) {
    ownArea.x += offset.x;
    ownArea.y += offset.y;
}

bool TrackSelection::ClampToTrackData(const TrackData& track) {
    const float left = std::clamp(ownArea.left(), track.left(), track.right());
    const float right = std::clamp(ownArea.right(), track.left(), track.right());
    // The grid's last place may lie a little behind the track's end.
    const bool isInside =
        left - ownArea.left() < TrackClip::halfEpsilon && ownArea.right() - right <= TrackClip::halfEpsilon;
    if (!isSelected || isInside) return false;
    // On a track that ends at 100, a stretch from 90 to 120 becomes 90 to 100; one from 110 to 120
    // shrinks to nothing and is dropped.
    if (right - left < TrackClip::epsilon)
        Deselect();
    else
        Select(left, right, track);
    return true;
}

}  // namespace LevelEditor
