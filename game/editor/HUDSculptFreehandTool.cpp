#include "game/editor/HUDSculptFreehandTool.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/TrackUtil.h"
#include "game/levels/Level.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

using namespace Engine;
using namespace LevelEditor;

ENGINE_TYPE(HUDSculptFreehandTool)

namespace {

float PlaceOf(int column) {
    return Level::vertexSpacing * static_cast<float>(column);
}

// The angle above the track at a point, from 0 to 360 degrees: 180 where it runs straight, less in a valley.
float AngleAbove(const Vector3& toLeft, const Vector3& toRight) {
    const float turn = std::atan2(toLeft.y, toLeft.x) - std::atan2(toRight.y, toRight.x);
    const float degrees = turn * 180 / std::numbers::pi_v<float>;
    return degrees < 0 ? degrees + 360 : degrees;
}

// Lets the curve pass through all points: around a sharp corner straight, elsewhere in a round. A larger
// tolerance leaves more corners; flattening takes the tremble out of a slow hand, not the hill out of a quick
// stroke, whose points lie far apart.
void FixControlPoints(const TrackPoints& points, float tolerance, bool isFlattened) {
    for (size_t i = 0; i < points.size(); ++i) {
        TrackPoint& point = *points[i];
        const bool isInside = i > 0 && i + 1 < points.size();
        const Vector3 &left = points[i > 0 ? i - 1 : i]->position,
                      &right = points[i + 1 < points.size() ? i + 1 : i]->position;
        const Vector3 toLeft = left - point.position, toRight = right - point.position;
        const float angle = isInside ? AngleAbove(toLeft, toRight) : 180;
        point.controlLocalLeft = toLeft / 3.0f;
        point.controlLocalRight = toRight / 3.0f;
        if (angle < 90 + tolerance || angle > 270 - tolerance) continue;
        // That of a parabola through all three, so that a near neighbour counts more than a far one. But a
        // wall close by must not raise a hill on the other side.
        const float chord = (right.y - left.y) / (right.x - left.x);
        float slope = chord;
        if (isInside) {
            const float before = toLeft.y / toLeft.x, after = toRight.y / toRight.x;
            const float steepest = std::max(1.0f, 3 * std::min(std::abs(before), std::abs(after)));
            slope = std::clamp(before + after - chord, -steepest, steepest);
        }
        point.controlLocalLeft.y = point.controlLocalLeft.x * slope;
        point.controlLocalRight.y = point.controlLocalRight.x * slope;
        const bool isDense = right.x - left.x < 3 * Level::vertexSpacing;
        if (isFlattened && isInside && isDense) point.position.y = left.y - toLeft.x * chord;
    }
}

}  // namespace

HUDEditor& HUDSculptFreehandTool::overlay() const {
    return *object().FindInParents<HUDEditor>();
}

// --- The stroke

void HUDSculptFreehandTool::OnBeginDrag(const PointerEvent& event) {
    if (finger || !overlay().RegisterDrag(object())) return;
    finger = event.finger;
    const Vector2 start = ToLap(event.start, event);
    float height = start.y;
    SnapToTrack(start.x, height);
    lift = height - start.y;
    DrawTo(start);
}

void HUDSculptFreehandTool::OnDrag(const PointerEvent& event) {
    if (event.finger == finger) DrawTo(ToLap(event.position, event));
}

void HUDSculptFreehandTool::OnEndDrag(const PointerEvent& event) {
    if (event.finger != finger) return;
    Apply();
    LetGo();
}

void HUDSculptFreehandTool::OnHide() {
    if (finger) LetGo();
}

void HUDSculptFreehandTool::LetGo() {
    finger.reset();
    stroke.clear();
    overlay().UnregisterDrag(object());
}

void HUDSculptFreehandTool::OnClick(const PointerEvent& event) {
    if (overlay().IsPress(event)) editor().Deselect();
}

void HUDSculptFreehandTool::SnapToTrack(float x, float& height) const {
    const float onTrack = trackData().GetElevation(x);
    if (std::abs(height - onTrack) < overlay().fingerWidth() / 2) height = onTrack;
}

Vector2 HUDSculptFreehandTool::ToLap(const Vector2& pixel, const PointerEvent& event) const {
    return editor().FromHUD(PointerEvent::PlaceIn(*overlay().board, pixel, *event.viewer));
}

void HUDSculptFreehandTool::DrawTo(Vector2 place) {
    place.y += lift;
    const float inside = std::clamp(place.x, trackData().left(), trackData().right());
    // Beyond the lap's ends the stroke does not climb a wall.
    if (inside != place.x && !stroke.empty()) place = {inside, stroke.at(lastColumn)};
    const int column = static_cast<int>(std::lround(inside / Level::vertexSpacing));
    const Vector2 way = place - std::exchange(lastPlace, place);
    // The column is beside the finger, on its way. On a wall that says little about its height.
    constexpr float steepest = 2;
    const float slope = !stroke.empty() && std::abs(way.x) > TrackClip::halfEpsilon
                            ? std::clamp(way.y / way.x, -steepest, steepest)
                            : 0;
    MovePoint(column, place.y + (PlaceOf(column) - inside) * slope);

    const float x = PlaceOf(lastColumn);
    selection().Select(std::min(selection().left(), x), std::max(selection().right(), x),
                       editor().intermediateTrackData());
    editor().MarkAsDirty();
}

void HUDSculptFreehandTool::MovePoint(int column, float height) {
    // What was drawn beside it stays, also where the finger was so fast that there are no points.
    for (const int beside : {column - 1, column + 1}) {
        const auto next = stroke.lower_bound(beside);
        if (next == stroke.begin() || next == stroke.end() || next->first == beside) continue;
        const auto& [left, leftHeight] = *std::prev(next);
        const float share = static_cast<float>(beside - left) / static_cast<float>(next->first - left);
        stroke[beside] = LerpUnclamped(leftHeight, next->second, share);
    }
    if (!stroke.empty() && column != lastColumn) {
        const auto [first, last] = std::minmax(lastColumn, column);
        stroke.erase(stroke.upper_bound(first), stroke.lower_bound(last));
    }
    stroke[column] = height;
    lastColumn = column;
}

// --- The track

std::optional<TrackClip> HUDSculptFreehandTool::GetMergedTrackClip(bool /*clampToScreen*/) {
    if (stroke.size() < 2) return std::nullopt;
    TrackClip clip;
    for (const auto& [column, height] : stroke) clip.AddTrackPoint({{PlaceOf(column), height, 0}});
    // The last point says what lies behind the stroke.
    clip.trackPoints.back()->material = trackData().GetMaterial(clip.absoluteRight());
    FixControlPoints(clip.trackPoints, 45, true);
    clip.selectedArea = Rect::FromEdges(clip.absoluteLeft(), 0, clip.absoluteRight(), 0);
    return clip;
}

void HUDSculptFreehandTool::Apply() {
    SnapToTrack(PlaceOf(lastColumn), stroke.at(lastColumn));
    auto clip = GetMergedTrackClip(false);
    if (!clip) return;
    FixControlPoints(clip->trackPoints, 20, false);
    const float tolerance = editor().camera.visibleArea().width / 2000;  // what nobody sees
    TrackUtil::RemoveRedundantTrackPoints(clip->trackPoints, clip->absoluteLeft(), clip->absoluteRight(),
                                          tolerance);
    Change change;
    change.areaBefore = clip->selectedArea;
    change.clipAfter = std::move(*clip);
    editor().Do(std::move(change));
    editor().MarkAsDirty();
}

// --- What the player sees

void HUDSculptFreehandTool::Refresh() {
    const Rect area = editor().selectionOnHUD();
    auto& surface = *object().Find<Rectangle>();
    surface.SetPosition({area.x, 0});
    surface.SetWidth(area.width);
}
