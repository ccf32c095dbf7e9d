/*
 * Converts between places in the world and places on a single lap, and adds or removes track
 * points while the curve keeps its shape. SplitCurve cuts a Bezier curve and shortens the handles
 * of the neighbours, and RemoveRedundantTrackPoints undoes such cuts where the longer curve still
 * fits. Both change the shared points in place.
 */
#include "game/editor/TrackUtil.h"

#include "engine/math/Scalar.h"
#include "game/foundation/Bezier.h"
#include "game/levels/Level.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Engine::LerpUnclamped;
using Engine::Vector3;

namespace LevelEditor::TrackUtil {

namespace {

// A curve that is cut in two: the point there, all handles as positions.
struct Cut {
    Vector3 outerLeft, left, point, right, outerRight;
};

// De Casteljau's construction: each round interpolates between the results of the one before. For
// 0, 1, 2, 3 and t = 0.5 it gives 0.5 and 2.5 outside, 1 and 2 inside, and the point 1.5.
Cut CutCurve(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t) {
    const Vector3 outerLeft = LerpUnclamped(p0, p1, t), middle = LerpUnclamped(p1, p2, t),
                  outerRight = LerpUnclamped(p2, p3, t);
    const Vector3 left = LerpUnclamped(outerLeft, middle, t), right = LerpUnclamped(middle, outerRight, t);
    return {outerLeft, left, LerpUnclamped(left, right, t), right, outerRight};
}

// Whether the neighbours of a point can carry its shape alone; they get the handles for it then.
bool RemoveMiddleTrackPoint(TrackPoint& left, const TrackPoint& middle, TrackPoint& right, float epsilon) {
    const float before = glm::length(middle.controlLocalLeft), after = glm::length(middle.controlLocalRight);
    // A handle without length would make t 0 or 1, and one of the divisions below would be by
    // zero.
    if (!(before > 0 && after > 0)) return false;
    // A cut at t leaves handles in the ratio t to 1 - t, so lengths of 1 and 3 mean t = 0.25. A
    // neighbour's handle of 0.5 was then 2 before the cut.
    const float t = before / (before + after);
    const Vector3 leftHandle = left.controlLocalRight / t, rightHandle = right.controlLocalLeft / (1 - t);
    // Cutting the restored curve again must give the middle point and its handles. The neighbours
    // are written to only after this has been confirmed.
    const Cut cut =
        CutCurve(left.position, left.position + leftHandle, right.position + rightHandle, right.position, t);
    const bool isSame = glm::distance(cut.point, middle.position) < epsilon &&
                        glm::distance(cut.left, middle.controlLeft()) < epsilon &&
                        glm::distance(cut.right, middle.controlRight()) < epsilon;
    // Handles that reach beyond the curve's ends could make it run backwards.
    const float gap = right.position.x - left.position.x;
    if (!isSame || leftHandle.x > gap || -rightHandle.x > gap) return false;
    left.controlLocalRight = leftHandle;
    right.controlLocalLeft = rightHandle;
    return true;
}

}  // namespace

// With a start of 5 m and laps of 100 m, x = 230 on lap 2 is 25.
float ToLocalLapX(const TrackData& track, float worldX, int lap) {
    return worldX - track.startExtentLength() - track.lapLength() * static_cast<float>(lap);
}

float ToLocalLapX(const TrackData& track, float worldX) {
    return ToLocalLapX(track, worldX, GetLapFromPosition(track, worldX));
}

float ToWorldX(const TrackData& track, float localX, int lap) {
    return track.startExtentLength() + localX + track.lapLength() * static_cast<float>(lap);
}

float ToLocalLapY(const TrackData& track, float worldY, int lap) {
    return worldY - LapStep(track).y * static_cast<float>(lap);
}

float ToWorldY(const TrackData& track, float localY, int lap) {
    return localY + LapStep(track).y * static_cast<float>(lap);
}

int GetLapFromPosition(const TrackData& track, float worldX) {
    const float lap = std::floor((worldX - track.startExtentLength()) / track.lapLength());
    // Clamped before the cast. A place before the start counts as lap 0 and so has a negative x on
    // it.
    return static_cast<int>(std::clamp(lap, 0.0f, static_cast<float>(track.laps)));
}

Vector3 LapStep(const TrackData& track) {
    // Needs at least one point.
    return track.points.back()->position - track.points.front()->position;
}

int GetVertexCount(float width) {
    return Engine::RoundToInt(width / Level::vertexSpacing) + 1;
}

std::shared_ptr<TrackPoint> SplitCurve(TrackPoints& points, float x) {
    if (points.empty()) return nullptr;
    // The last point has no right neighbour and stands in for it, which keeps the index in range.
    const size_t i = TrackData::FindIndexLeftOf(points, x), next = std::min(i + 1, points.size() - 1);
    TrackPoint &left = *points[i], &right = *points[next];
    const Vector3 p0 = left.position, p1 = left.controlRight(), p2 = right.controlLeft(), p3 = right.position;
    float t;
    if (!Utils::Bezier::GetTFromX(p0, p1, p2, p3, x, t)) return nullptr;

    const Cut cut = CutCurve(p0, p1, p2, p3, t);
    // The new point takes the material of the left one, so the surface stays the same on both
    // sides of it. Its handles are stored relative to its position.
    const TrackPoint point{cut.point, cut.left - cut.point, cut.right - cut.point, left.material};
    left.SetControlRight(cut.outerLeft);
    right.SetControlLeft(cut.outerRight);
    return *points.insert(points.begin() + static_cast<ptrdiff_t>(next), std::make_shared<TrackPoint>(point));
}

bool RemoveRedundantTrackPoints(TrackPoints& points, float minX, float maxX, float epsilon) {
    if (points.size() < 3) return false;
    // Those that stay move up behind each other. The last one that stays is the left neighbour of the next.
    size_t kept = 1;
    // Points move up in place: if 1 and 2 of five points go, point 3 lands in slot 1, the last one
    // in slot 2, and the size becomes 3.
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        TrackPoint &left = *points[kept - 1], &right = *points[i + 1];
        const bool isOutside = right.position.x < minX || left.position.x > maxX;
        // RemoveMiddleTrackPoint has to be the last condition, because it changes the neighbours'
        // handles when it succeeds. Where the neighbours are less than epsilon apart in x, the
        // point goes without that test.
        const bool isNeeded = isOutside || left.material != points[i]->material ||
                              (std::abs(right.position.x - left.position.x) >= epsilon &&
                               !RemoveMiddleTrackPoint(left, *points[i], right, epsilon));
        if (isNeeded) points[kept++] = points[i];
    }
    // Has to be read before the resize. The 1 stands for the last point, which stays like the
    // first.
    const bool hasRemoved = kept + 1 < points.size();
    points[kept++] = points.back();
    points.resize(kept);
    return hasRemoved;
}

bool RemoveRedundantTrackPoints(TrackData& track, float epsilon) {
    return RemoveRedundantTrackPoints(track.points, 0, std::numeric_limits<float>::max(), epsilon);
}

}  // namespace LevelEditor::TrackUtil
