#pragma once

#include "engine/math/Rect.h"
#include "game/levels/TrackData.h"

namespace LevelEditor {

/// The stretch that tools, clipboard and levelling work on. It lies on the lap, where the track's points are,
/// so it stays with them when the lap grows; `lap` says on which of the laps in the world the player sees it.
/// See TrackUtil for the way from one to the other.
class TrackSelection {
public:
    int lap = 0;  ///< set it before something is selected; 0 while nothing is

    bool hasSelection() const { return isSelected; }
    const Engine::Rect& area() const { return ownArea; }
    float left() const { return ownArea.left(); }
    float right() const { return ownArea.right(); }
    /// A single place on the track rather than a stretch.
    bool isZeroWidth() const { return ownArea.width <= 0.1f; }
    /// Too flat to be made higher or lower.
    bool isZeroHeight() const { return ownArea.height < 0.01f; }

    void Select(const Engine::Rect& area);
    /// From one place to another, both snapped to the grid, and as high as a track is there.
    void Select(float left, float right, const TrackData& track);
    void Deselect();

    /// Makes it as high as a track is there.
    void FitHeight(const TrackData& track);
    void Offset(const Engine::Vector3& offset);
    /// Drops what lies beyond the track's ends, and the whole selection when hardly any of it is left. Says
    /// whether it had to.
    bool ClampToTrackData(const TrackData& track);

private:
    Engine::Rect ownArea;
    bool isSelected = false;
};

}  // namespace LevelEditor
