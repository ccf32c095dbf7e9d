/*
 * Bends the selected stretch with a curve that has a knob at each end and one for each inner
 * handle. Two clips carry the state: referenceClip is the curve at rest, curvedClip the one that
 * the knobs move. What lies between them is the bend, which GetMergedTrackClip adds to the track.
 * Letting go commits that and makes the bent curve the new rest; applying puts the curve itself in
 * place of the ground. Both clips are empty while there is no stretch to bend, and most methods
 * check for that first.
 */
#include "game/editor/HUDSculptCurveTool.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/TrackUtil.h"
#include "game/foundation/Bezier.h"

#include <algorithm>

using namespace Engine;
using namespace LevelEditor;

ENGINE_TYPE(HUDSculptCurveTool)

namespace {

// Turns the handle on the outer side of an end the way the curve runs there, and makes it short.
void RoundOuterHandle(Vector3& outer, const Vector3& inner) {
    outer = -Normalize(inner) * TrackClip::halfEpsilon;
}

}  // namespace

// --- The curve

void HUDSculptCurveTool::OnSelectionChanged() {
    constexpr float strength = 0.3f;  // how far the knobs lie from the ends, as a share of the stretch
    referenceClip = curvedClip = {};
    if (!selection().hasSelection() || selection().isZeroWidth()) return;
    const TrackClip cut = TrackClip::CreateFromTrack(trackData(), selection().area());
    referenceClip = TrackClip(cut.selectedArea);
    // Only the two ends are taken over, so the curve passes over whatever the ground does between
    // them.
    TrackPoint& start = referenceClip.AddTrackPoint(*cut.trackPoints.front());
    TrackPoint& end = referenceClip.AddTrackPoint(*cut.trackPoints.back());
    const float length = strength * cut.selectedArea.width;
    const auto inner = [&](const Vector3& handle, const Vector3& outer) {
        // An end without an inner handle goes on straight from its outer one. Only the direction
        // is kept: in a stretch of 20 m the handle becomes 6 m long.
        return Normalize(handle == Vector3(0) ? -outer : handle) * length;
    };
    start.controlLocalRight = inner(start.controlLocalRight, start.controlLocalLeft);
    end.controlLocalLeft = inner(end.controlLocalLeft, end.controlLocalRight);
    curvedClip = referenceClip;
}

// Moves both clips alike, so the bend between them stays the same.
void HUDSculptCurveTool::OffsetSelection(const Vector3& offset) {
    referenceClip.OffsetPosition(offset);
    curvedClip.OffsetPosition(offset);
}

std::shared_ptr<HUDSculptCurveTool::CurveToolSettings> HUDSculptCurveTool::SettingsOf(
    const TrackClip& curve) {
    const auto settings = std::make_shared<CurveToolSettings>();
    settings->leftHandle = curve.trackPoints.front()->controlLocalRight;
    settings->rightHandle = curve.trackPoints.back()->controlLocalLeft;
    return settings;
}

void HUDSculptCurveTool::ApplyToolSettings(const Change::ISettings& settings) {
    // Settings of another tool would make this cast throw std::bad_cast.
    const auto& kept = dynamic_cast<const CurveToolSettings&>(settings);
    if (curvedClip.trackPoints.empty()) return;
    left().controlLocalRight = kept.leftHandle;
    right().controlLocalLeft = kept.rightHandle;
    // The curve is at rest with these handles; otherwise the next release would add the difference
    // to the track once more.
    referenceClip = curvedClip;
}

// The stretch of the track, moved up and down as far as the curve has moved from where it was at rest.
std::optional<TrackClip> HUDSculptCurveTool::GetMergedTrackClip(bool clampToScreen) {
    if (curvedClip.trackPoints.empty()) return std::nullopt;
    const Rect whole = curvedClip.selectedArea;
    const Rect area = clampToScreen ? ClampRectToScreen(whole, 0.1f) : whole;
    // A whole stretch of 200 m gets a point every 2 m, one of 40 m every 0.8 m, which is the
    // least. Clamped to the screen it is cut half as finely.
    const float step = std::max(0.8f, area.width / (clampToScreen ? 50 : 100));
    TrackClip bent = TrackClip::CreateFromTrack(trackData(), area);
    // The track may have few points here, and without new ones it could not follow the bend.
    for (float x = area.left(); x <= area.right(); x += step) bent.EnsureTrackPointAt(x);

    // Both curves first get all points that the track has: each new one changes the handles beside it.
    TrackClip rest = referenceClip, curve = curvedClip;
    for (const auto& point : bent.trackPoints) {
        rest.EnsureTrackPointAt(point->position.x);
        curve.EnsureTrackPointAt(point->position.x);
    }
    for (const auto& point : bent.trackPoints) {
        const TrackPoint &from = *rest.EnsureTrackPointAt(point->position.x),
                         &to = *curve.EnsureTrackPointAt(point->position.x);
        // Adding the difference keeps the bumps of the ground: where the curve rose from 2 to 5 m,
        // ground at 2.4 m goes to 5.4 m.
        point->position.y += to.position.y - from.position.y;
        point->controlLocalLeft.y += to.controlLocalLeft.y - from.controlLocalLeft.y;
        point->controlLocalRight.y += to.controlLocalRight.y - from.controlLocalRight.y;
    }
    return bent;
}

// --- What the player does

void HUDSculptCurveTool::OnMoveLeftRoot(Vector2 place) {
    // Only the height follows the finger, so the ends stay at the borders of the selection. The
    // outer handle is turned after it to keep the passage smooth.
    left().position.y = editor().FromHUD(place).y;
    RoundOuterHandle(left().controlLocalLeft, left().controlLocalRight);
    editor().MarkAsDirty();
}

void HUDSculptCurveTool::OnMoveRightRoot(Vector2 place) {
    right().position.y = editor().FromHUD(place).y;
    RoundOuterHandle(right().controlLocalRight, right().controlLocalLeft);
    editor().MarkAsDirty();
}

void HUDSculptCurveTool::OnMoveLeftControl(Vector2 place) {
    const Vector2 onLap = editor().FromHUD(place);
    // With both handles between the ends the curve never runs backwards, so each x has one height.
    const float x = std::clamp(onLap.x, left().position.x, right().position.x);
    left().SetControlRight({x, onLap.y, 0});
    editor().MarkAsDirty();
}

void HUDSculptCurveTool::OnMoveRightControl(Vector2 place) {
    const Vector2 onLap = editor().FromHUD(place);
    const float x = std::clamp(onLap.x, left().position.x, right().position.x);
    right().SetControlLeft({x, onLap.y, 0});
    editor().MarkAsDirty();
}

void HUDSculptCurveTool::OnRelease() {
    // The whole stretch is committed here, also what lies off the screen.
    if (auto clip = GetMergedTrackClip(false)) Commit(std::move(*clip));
}

void HUDSculptCurveTool::OnClickApply() {
    if (curvedClip.trackPoints.empty()) return;
    // Works on a copy, since new points change the handles beside them, and Commit still reads
    // those of curvedClip for the settings.
    TrackClip curve = curvedClip;
    for (const auto& change :
         TrackClip::CreateFromTrackWithMargins(trackData(), curve.selectedArea).GetMaterialSwitchPoints()) {
        const float x = change->position.x;
        // The curve has points only at its ends, so each change of surface within the stretch
        // needs a point of its own, or it would be lost.
        if (curve.selectedArea.left() <= x && x <= curve.selectedArea.right())
            curve.EnsureTrackPointAt(x)->material = change->material;
    }
    Commit(std::move(curve));
    editor().Deselect();
}

void HUDSculptCurveTool::Commit(TrackClip clip) {
    Change change;
    change.areaBefore = curvedClip.selectedArea;
    change.clipAfter = std::move(clip);
    // The resting curve has the handles from before the bend, so this has to be read before
    // referenceClip is replaced below.
    change.toolSettingsBefore = SettingsOf(referenceClip);
    change.toolSettingsAfter = SettingsOf(curvedClip);
    // If the editor refuses the change, both clips are built anew from the track and the bend is
    // dropped.
    if (!editor().Do(std::move(change))) return OnSelectionChanged();
    referenceClip = curvedClip;  // the next bend begins where this one ended
}

// --- What he sees

void HUDSculptCurveTool::Refresh() {
    if (curvedClip.trackPoints.empty()) return;
    const Vector2 start = editor().ToHUD(left().position),
                  startControl = editor().ToHUD(left().controlRight());
    const Vector2 end = editor().ToHUD(right().position), endControl = editor().ToHUD(right().controlLeft());
    leftRoot->PlaceAt(start);
    leftControl->PlaceAt(startControl);
    rightRoot->PlaceAt(end);
    rightControl->PlaceAt(endControl);
    leftLine->points = {start, startControl};
    rightLine->points = {end, endControl};

    // Only as far as it is on the screen, and no finer than the eye sees.
    constexpr float step = 6;  // units
    const float width = editor().camera.hudSize.x;
    const float first = std::max(start.x, 0.0f), last = std::min(end.x, width);
    curveLine->points.clear();
    // Runs up to one step past the end and caps x there, so that the line reaches it exactly: from
    // 0 to 20 it takes 0, 6, 12, 18 and 20.
    for (float x = first; x < last + step; x += step) {
        Vector3 point;
        if (Utils::Bezier::GetPointFromX({start, 0}, {startControl, 0}, {endControl, 0}, {end, 0},
                                         std::min(x, last), point))
            curveLine->points.emplace_back(point);
    }

    PlaceInSelection(*applyButton);
}
