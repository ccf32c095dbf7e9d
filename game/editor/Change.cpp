/*
 * Cuts a stretch out of a lap's points, puts a clip in its place and moves the points behind it to
 * fit. DoOnTrackData runs the steps: heights are measured first, then points are spliced, the lap
 * gets its minimum length and superfluous points go. The finish is clamped last, since its range
 * depends on the new lap length.
 */
#include "game/editor/Change.h"

#include "game/editor/TrackUtil.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Engine::Rect;
using Engine::Vector3;

namespace LevelEditor {

namespace {

constexpr float epsilon = TrackClip::epsilon, halfEpsilon = TrackClip::halfEpsilon;
constexpr float shapeTolerance = 0.01f;  // metres by which points may move that the curve does not need

// Between two points; a curve with handles that reach beyond its ends could run backwards.
void ShortenHandles(TrackPoint& left, TrackPoint& right, float longest) {
    // Points at 3 and 5 allow handles of at most 2 metres, whatever the caller permits.
    longest = std::min(longest, right.position.x - left.position.x);
    for (Vector3* handle : {&left.controlLocalRight, &right.controlLocalLeft})
        if (glm::length(*handle) > longest) *handle = Engine::Normalize(*handle) * longest;
}

// How far the new stretch, and all that lies behind it, are raised to meet the track.
struct Rise {
    float clip = 0, behind = 0;
};

// Must run before Replace moves anything. If the track is at 4 and 5 at the edges and the clip
// goes from 1 to 3, the clip rises by 3 and the rest by 3 + 3 - 5 = 1.
Rise MeasureRise(const TrackData& track, const Rect& area, const TrackClip& clip) {
    if (clip.trackPoints.empty()) return {};
    const float rise = track.GetElevation(area.left()) - clip.trackPoints.front()->position.y;
    return {rise, clip.trackPoints.back()->position.y + rise - track.GetElevation(area.right())};
}

void Replace(TrackData& track, const Change& change, const Rise& rise) {
    const Rect& area = change.areaBefore;
    const TrackClip& clip = change.clipAfter;
    const bool isDisjoint = change.edgeHandlingMode != Change::EdgeHandlingMode::DoNothing;
    // The stretch may end in a step. So that this bends nothing else, there are points right beside it.
    TrackPoints& points = track.points;
    // Places beyond the ends of the lap are left out, so no point is added outside it.
    for (const float beside : {area.left() - epsilon, area.right() + epsilon})
        if (isDisjoint && track.left() <= beside && beside <= track.right())
            TrackClip::EnsureTrackPointAt(points, beside);

    // A clip may begin left of the area: with 8 against 10, the old points between them go too,
    // which keeps the list in order. The point one epsilon beside the area stays.
    const float firstTaken = std::min(area.left(), clip.absoluteLeft()) - halfEpsilon;
    TrackPoints result;
    for (const auto& point : points)
        if (point->position.x < firstTaken) result.push_back(point);
    const size_t firstNew = result.size();
    for (const auto& point : TrackClip(clip).trackPoints) {
        point->position.y += rise.clip;
        result.push_back(point);
    }
    const size_t firstBehind = result.size();
    // A clip that ends at 14 in place of an area that ended at 12 pushes the rest on by 2.
    const Vector3 shift(clip.absoluteRight() - area.right(), rise.behind, 0);
    for (const auto& point : points) {
        if (point->position.x <= area.right() + halfEpsilon) continue;
        point->position += shift;
        result.push_back(point);
    }
    const float longest = isDisjoint ? halfEpsilon : std::numeric_limits<float>::max();
    // A seam is the index of the first point behind it, so 0 and the list's size have no pair.
    // Without clip points both seams are the same.
    for (const size_t seam : {firstNew, firstBehind})
        if (seam > 0 && seam < result.size()) ShortenHandles(*result[seam - 1], *result[seam], longest);
    points = std::move(result);
}

void EnsureMinimumTrackSize(TrackData& track) {
    TrackPoints& points = track.points;
    const TrackPoint flat{Vector3(0), {-1, 0, 0}, {1, 0, 0}};
    // From here on the list has a point, which the calls to back() below need.
    if (points.empty()) points.push_back(std::make_shared<TrackPoint>(flat));
    const float end = track.left() + TrackData::minTrackLength;
    if (track.right() >= end) return;
    // When less than half an epsilon is lacking, the last point moves instead of getting a
    // neighbour that close. A single point cannot do so, as the lap needs a second one.
    if (points.size() > 1 && track.right() > end - halfEpsilon) {
        points.back()->position.x = end;
        return;
    }
    auto last = std::make_shared<TrackPoint>(flat);
    last->position = {end, points.back()->position.y, 0};
    last->material = points.back()->material;
    ShortenHandles(*points.back(), *last, TrackData::minTrackLength);
    points.push_back(std::move(last));
}

}  // namespace

void Change::DoOnTrackData(TrackData& track) const {
    const bool isElevated = edgeHandlingMode == EdgeHandlingMode::Elevate;
    // Modes other than Elevate pass a rise of zero, so the heights stay.
    Replace(track, *this, isElevated ? MeasureRise(track, areaBefore, clipAfter) : Rise());
    EnsureMinimumTrackSize(track);
    TrackUtil::RemoveRedundantTrackPoints(track, shapeTolerance);
    // A lap cut from 100 to 50 metres halves this range, so a finish that was valid before may
    // have to move.
    const float farthest = TrackData::maxLapOffset * track.lapLength();
    track.lapOffset = std::clamp(track.lapOffset, -farthest, farthest);
    track.InvalidateCache();
}

// The left edge is clamped first and then bounds the right one, so the width is never negative. An
// area wholly behind the lap shrinks to no width, one epsilon before its end.
Rect Change::ClampToInside(const Rect& area, const TrackData& track) {
    const float left = std::clamp(area.left(), track.left() + epsilon, track.right() - epsilon);
    const float right = std::clamp(area.right(), left, track.right() - epsilon);
    return {left, area.y, right - left, area.height};
}

}  // namespace LevelEditor
