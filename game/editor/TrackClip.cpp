/*
 * Cuts stretches out of a track and edits their points. A clip owns copies of the points, kept in
 * order of x, because the searches by x and the height of the curve rely on that order. Points are
 * held by shared pointers, so what the search methods return are the clip's own points, and
 * changing one changes the clip. Two places less than halfEpsilon apart count as the same when a
 * point is looked for.
 */
#include "game/editor/TrackClip.h"

#include "game/editor/TrackUtil.h"
#include "game/foundation/Bezier.h"

#include <algorithm>
#include <cmath>

using Engine::Rect;
using Engine::Vector3;

namespace LevelEditor {

namespace {

// The area from one point to another, high enough for both.
Rect AreaBetween(const TrackPoint& left, const TrackPoint& right, const Rect& area) {
    const auto [lower, upper] = std::minmax(left.position.y, right.position.y);
    return Rect::FromEdges(left.position.x, std::min(area.bottom(), lower), right.position.x,
                           std::max(area.top(), upper));
}

// A longer one would reach far up or down where the curve is steep.
Vector3 InLineWith(const Vector3& handle, const Vector3& standIn) {
    return handle == Vector3(0) ? standIn : -Engine::Normalize(handle) * TrackClip::halfEpsilon;
}

}  // namespace

// Copying the list alone would share the points, and an edit of one clip would show in the other.
TrackClip::TrackClip(const TrackClip& other) : selectedArea(other.selectedArea) {
    trackPoints.reserve(other.trackPoints.size());
    for (const auto& point : other.trackPoints) trackPoints.push_back(std::make_shared<TrackPoint>(*point));
}

// The parameter is already a deep copy, or a moved clip, so its points can be taken over, and
// assigning a clip to itself does no harm.
TrackClip& TrackClip::operator=(TrackClip other) {
    trackPoints = std::move(other.trackPoints);
    selectedArea = other.selectedArea;
    return *this;
}

TrackClip TrackClip::CreateFromTrackWithMargins(const TrackData& track, const Rect& area) {
    const TrackPoints& points = track.points;
    const auto x = [](const auto& point) { return point->position.x; };
    // With points at 0, 5, 10 and 15 and an area from 4 to 9, the range starts at 5 and is widened
    // to 0. It ends before 10 and is widened to end before 15, so 0, 5 and 10 are copied.
    auto first = std::ranges::lower_bound(points, area.left() - halfEpsilon, {}, x);
    auto last = std::ranges::upper_bound(points, area.right() + halfEpsilon, {}, x);
    if (first != points.begin()) --first;
    if (last != points.end()) ++last;
    TrackClip clip(area);
    for (; first != last; ++first) clip.trackPoints.push_back(std::make_shared<TrackPoint>(**first));
    return clip;
}

TrackClip TrackClip::CreateFromTrack(const TrackData& track, const Rect& area) {
    TrackClip clip = CreateFromTrackWithMargins(track, area);
    // The margins give the curve a point on either side of each edge, so that it can be split
    // there. They are dropped again below.
    const auto left = clip.EnsureTrackPointAt(area.left()), right = clip.EnsureTrackPointAt(area.right());
    if (!left || !right) return clip;
    // What will lie beside the clip is as near as points can be.
    left->controlLocalLeft = Engine::Normalize(left->controlLocalLeft) * halfEpsilon;
    right->controlLocalRight = Engine::Normalize(right->controlLocalRight) * halfEpsilon;
    // The points found may lie a little off the edges asked for: with one at 4.0, an area from
    // 4.05 now starts at 4.0.
    clip.selectedArea = AreaBetween(*left, *right, area);
    const auto isOutside = [&](const auto& point) {
        return point->position.x < left->position.x || point->position.x > right->position.x;
    };
    std::erase_if(clip.trackPoints, isOutside);
    return clip;
}

float TrackClip::absoluteLeft() const {
    return trackPoints.empty() ? selectedArea.left() : trackPoints.front()->position.x;
}

float TrackClip::absoluteRight() const {
    return trackPoints.empty() ? selectedArea.right() : trackPoints.back()->position.x;
}

TrackPoint& TrackClip::AddTrackPoint(const TrackPoint& point) {
    const auto next = std::ranges::upper_bound(trackPoints, point.position.x, {},
                                               [](const auto& other) { return other->position.x; });
    return **trackPoints.insert(next, std::make_shared<TrackPoint>(point));
}

void TrackClip::AddCopiesOfTrackPoints(const TrackPoints& points, bool shouldOnlyAddMaterialChanges) {
    for (size_t i = 0; i < points.size(); ++i) {
        // The ends are added in any case, so the stretch keeps its full width even if its surface
        // never changes.
        const bool isEnd = i == 0 || i + 1 == points.size();
        if (!shouldOnlyAddMaterialChanges || isEnd || points[i]->material != points[i - 1]->material)
            AddTrackPoint(*points[i]);
    }
}

void TrackClip::MakeRoundedLeftControlPoint(TrackPoint& point) {
    point.controlLocalLeft = InLineWith(point.controlLocalRight, {-halfEpsilon, 0, 0});
}

void TrackClip::MakeRoundedRightControlPoint(TrackPoint& point) {
    point.controlLocalRight = InLineWith(point.controlLocalLeft, {halfEpsilon, 0, 0});
}

std::shared_ptr<TrackPoint> TrackClip::GetPointAtPos(const TrackPoints& points, float x) {
    if (points.empty()) return nullptr;
    // At the last point there is no next one, so both indices are the same.
    const size_t i = TrackData::FindIndexLeftOf(points, x), next = std::min(i + 1, points.size() - 1);
    const auto distance = [&](size_t index) { return std::abs(points[index]->position.x - x); };
    const size_t nearest = distance(i) < distance(next) ? i : next;
    return distance(nearest) < halfEpsilon ? points[nearest] : nullptr;
}

std::shared_ptr<TrackPoint> TrackClip::EnsureTrackPointAt(TrackPoints& points, float x) {
    if (points.empty()) return nullptr;
    // The order matters: a point close by is reused before the curve is split, so that no two
    // points end up almost on top of each other.
    if (const auto point = GetPointAtPos(points, x)) return point;
    if (const auto point = TrackUtil::SplitCurve(points, x)) return point;
    return points[TrackData::FindIndexLeftOf(points, x)];
}

TrackPoints TrackClip::GetTrackPointsWithin(float left, float right, bool isInclusive) const {
    // Between 2 and 5, an inclusive search takes points from just above 1.9 to just below 5.1,
    // another one from just above 2.1 to just below 4.9.
    const float reach = isInclusive ? halfEpsilon : -halfEpsilon;
    TrackPoints found;
    for (const auto& point : trackPoints)
        if (left - reach < point->position.x && point->position.x < right + reach) found.push_back(point);
    return found;
}

TrackPoints TrackClip::GetMaterialSwitchPoints() const {
    TrackPoints found;
    for (size_t i = 1; i < trackPoints.size(); ++i)
        if (trackPoints[i]->material != trackPoints[i - 1]->material) found.push_back(trackPoints[i]);
    return found;
}

float TrackClip::GetElevation(float x) const {
    if (trackPoints.empty()) return selectedArea.bottom();
    if (x <= absoluteLeft()) return trackPoints.front()->position.y;
    if (x >= absoluteRight()) return trackPoints.back()->position.y;
    // The returns above leave only places strictly between the first and the last point, so there
    // is a point to the right as well.
    const size_t i = TrackData::FindIndexLeftOf(trackPoints, x);
    const TrackPoint &left = *trackPoints[i], &right = *trackPoints[i + 1];
    Vector3 point;
    Utils::Bezier::GetPointFromX(left.position, left.controlRight(), right.controlLeft(), right.position, x,
                                 point);
    return point.y;
}

void TrackClip::OffsetPosition(const Vector3& offset) {
    for (const auto& point : trackPoints) point->position += offset;
    selectedArea.x += offset.x;
    selectedArea.y += offset.y;
}

void TrackClip::Flip() {
    if (trackPoints.empty()) return;
    // Mirrors around the middle between the ends: points at 2, 3 and 6 add up to 8 and move to 6,
    // 5 and 2. The list is then in falling order and has to be reversed.
    const float ends = absoluteLeft() + absoluteRight();
    for (const auto& point : trackPoints) {
        point->position.x = ends - point->position.x;
        point->Flip();
    }
    std::ranges::reverse(trackPoints);
    // A surface lies right of its point: now that of the next one. The last one's lies behind the clip.
    const TrackMaterial behind = trackPoints.front()->material;
    for (size_t i = 0; i + 1 < trackPoints.size(); ++i)
        trackPoints[i]->material = trackPoints[i + 1]->material;
    trackPoints.back()->material = behind;
    // The ends have stayed where they were, but the area may have been wider or narrower than the
    // points. From here on it matches them.
    selectedArea =
        Rect::FromEdges(absoluteLeft(), selectedArea.bottom(), absoluteRight(), selectedArea.top());
}

}  // namespace LevelEditor
