#pragma once

#include "engine/math/Rect.h"
#include "game/levels/TrackData.h"

namespace LevelEditor {

/// A stretch of a lap with points of its own: what an edit puts in, what the clipboard holds, what a tool
/// works on. All places are on the lap, see TrackUtil.
struct TrackClip {
    /// Points of a track that are meant to be different ones lie at least this far apart, in metres.
    static constexpr float epsilon = 0.2f;
    static constexpr float halfEpsilon = 0.1f;

    TrackPoints trackPoints;    ///< in the order of their x
    Engine::Rect selectedArea;  ///< the stretch that the clip stands for, and how high it reaches

    TrackClip() = default;
    explicit TrackClip(const Engine::Rect& area) : selectedArea(area) {}
    TrackClip(const TrackClip& other);
    TrackClip(TrackClip&&) = default;
    TrackClip& operator=(TrackClip other);

    /// Copies of a track's points: those that lie in an area, within halfEpsilon of its edges, and the next
    /// one on either side.
    static TrackClip CreateFromTrackWithMargins(const TrackData& track, const Engine::Rect& area);
    /// The stretch of a track in an area, between two points that may be new. The area snaps to points that
    /// are there already: what takes the clip's place replaces its `selectedArea`, or the track behind it
    /// moves.
    static TrackClip CreateFromTrack(const TrackData& track, const Engine::Rect& area);

    /// The first and the last point, or the edges of the area when there are none.
    float absoluteLeft() const;
    float absoluteRight() const;

    /// Puts a point where it belongs; others at the same x stay in front of it.
    TrackPoint& AddTrackPoint(const TrackPoint& point);
    /// Adds the points of a stretch; if only its surface counts, those between its ends only where that
    /// changes.
    void AddCopiesOfTrackPoints(const TrackPoints& points, bool shouldOnlyAddMaterialChanges);

    /// The nearest point within halfEpsilon of an x, or none.
    static std::shared_ptr<TrackPoint> GetPointAtPos(const TrackPoints& points, float x);
    /// The same, and a new one on the curve when there is none. Beyond the ends, where there is no curve, it
    /// is the end point; there is none only for an empty list.
    static std::shared_ptr<TrackPoint> EnsureTrackPointAt(TrackPoints& points, float x);
    std::shared_ptr<TrackPoint> EnsureTrackPointAt(float x) { return EnsureTrackPointAt(trackPoints, x); }

    /// The clip's own points between two places. An inclusive search takes points up to halfEpsilon beyond
    /// them; another one leaves out those that are not at least as far inside.
    TrackPoints GetTrackPointsWithin(float left, float right, bool isInclusive) const;
    /// Those whose surface differs from that of the point before them.
    TrackPoints GetMaterialSwitchPoints() const;
    /// Lets the handle on one side of a point lie in line with the other one, and makes it short.
    static void MakeRoundedLeftControlPoint(TrackPoint& point);
    static void MakeRoundedRightControlPoint(TrackPoint& point);
    /// The height of the curve; beyond its ends that of the end point.
    float GetElevation(float x) const;

    void OffsetPosition(const Engine::Vector3& offset);
    /// Mirrors the stretch in its place, with its surfaces.
    void Flip();
};

}  // namespace LevelEditor
