/*
 * Stretches, flattens, lifts or deletes the selected piece of track. OnSelectionChanged keeps an
 * unscaled copy of it, the OnMove methods only change the rectangle it should fill, and
 * GetMergedTrackClip maps the copy into that rectangle. Preview and OnRelease both go through
 * CreateChange. Since each result is worked out from the unscaled copy, the steps of a drag do not
 * add up.
 */
#include "game/editor/HUDSculptScaleTool.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/levels/Level.h"

#include <algorithm>

using namespace Engine;
using namespace LevelEditor;

ENGINE_TYPE(HUDSculptScaleTool)

void HUDSculptScaleTool::OnSelectionChanged() {
    // Emptied first, so that without a usable selection the clip has no points, which the other
    // methods take as nothing to scale. Leaving at zero width also keeps the later division by the
    // original width valid.
    unscaledClip = {};
    if (!selection().hasSelection() || selection().isZeroWidth()) return;
    isZeroHeight = selection().isZeroHeight();
    unscaledClip = TrackClip::CreateFromTrack(trackData(), selection().area());
    scaledSelection = unscaledClip.selectedArea;
    selection().Select(scaledSelection);
}

// OnSelectionChanged takes no points from a selection without width, so points together with zero
// width mean that a drag has closed the stretch.
bool HUDSculptScaleTool::isSqueezed() const {
    return !unscaledClip.trackPoints.empty() && selection().hasSelection() && selection().isZeroWidth();
}

// --- The stretch

std::optional<TrackClip> HUDSculptScaleTool::GetMergedTrackClip(bool /*clampToScreen*/) {
    const Rect& original = unscaledClip.selectedArea;
    if (unscaledClip.trackPoints.empty() || scaledSelection == original) return std::nullopt;
    if (isSqueezed()) return TrackClip(scaledSelection);

    TrackClip scaled(scaledSelection);
    scaled.AddCopiesOfTrackPoints(unscaledClip.trackPoints, isZeroHeight);
    // A flat stretch has no height to divide by, so its factor is 1 and it can only be moved up or
    // down.
    const Vector3 scale(scaledSelection.width / original.width,
                        isZeroHeight ? 1 : scaledSelection.height / original.height, 1);
    const Vector3 from(original.x, original.y, 0), to(scaledSelection.x, scaledSelection.y, 0);
    for (const auto& point : scaled.trackPoints) {
        // Scaled about the lower left corner: with a width going from 20 to 30, a point 10 from
        // the left edge ends up 15 from it.
        point->position = (point->position - from) * scale + to;
        // The outer handles belong to the track beside the stretch.
        if (point != scaled.trackPoints.front()) point->controlLocalLeft *= scale;
        if (point != scaled.trackPoints.back()) point->controlLocalRight *= scale;
    }
    return scaled;
}

// Needs a clip to exist, as the result is dereferenced unchecked; both callers ask
// GetMergedTrackClip first.
Change HUDSculptScaleTool::CreateChange() {
    Change change;
    change.areaBefore = unscaledClip.selectedArea;
    change.clipAfter = *GetMergedTrackClip(false);
    if (scaledSelection.width != change.areaBefore.width)
        change.areaBefore = Change::ClampToInside(change.areaBefore, trackData());
    change.clipAfter.selectedArea.x = change.areaBefore.x;  // where the gap closes when nothing is left
    return change;
}

void HUDSculptScaleTool::Preview(TrackData& track) {
    if (GetMergedTrackClip(true)) CreateChange().DoOnTrackData(track);
}

// --- What the player does

void HUDSculptScaleTool::ScaleInto(const Rect& area) {
    scaledSelection = area;
    selection().Select(area);
    editor().MarkAsDirty();
}

void HUDSculptScaleTool::OnMoveRight(Vector2 place) {
    Rect area = scaledSelection;
    // The right edge stops at the left one. The width can reach zero, which means deletion, but
    // never turns negative.
    area.SetRight(std::max(area.left(), Level::SnapToGridPositionX(editor().FromHUD(place).x)));
    ScaleInto(area);
}

void HUDSculptScaleTool::OnMoveUp(Vector2 place) {
    Rect area = scaledSelection;
    // A stretch pressed flat can be pulled up again in the same drag, because the factor is
    // measured against the original height.
    area.SetTop(std::max(area.bottom(), editor().FromHUD(place).y));
    ScaleInto(area);
}

void HUDSculptScaleTool::OnMoveDown(Vector2 place) {
    Rect area = scaledSelection;
    area.SetBottom(std::min(area.top(), editor().FromHUD(place).y));
    ScaleInto(area);
}

void HUDSculptScaleTool::OnMoveAll(Vector2 place) {
    Rect area = scaledSelection;
    area.SetCentre({area.centre().x, editor().FromHUD(place).y});
    ScaleInto(area);
}

void HUDSculptScaleTool::OnRelease() {
    // If Do returns false, the selection goes back to the original area and the copy is taken
    // afresh, so the frame fits the track again.
    if (!GetMergedTrackClip(false) || editor().Do(CreateChange())) return;
    selection().Select(unscaledClip.selectedArea);
    OnSelectionChanged();
    editor().MarkAsDirty();
}

// --- What he sees

void HUDSculptScaleTool::Refresh() {
    const Rect area = editor().selectionOnHUD();
    const Vector2 centre = area.centre();
    rightHandle->PlaceAt({area.right(), centre.y});
    upHandle->PlaceAt({centre.x, area.top()});
    downHandle->PlaceAt({centre.x, area.bottom()});
    moveHandle->PlaceAt({area.left(), centre.y});
    trashcan->SetPosition(centre);
    frame->points = {{area.left(), area.bottom()},
                     {area.left(), area.top()},
                     {area.right(), area.top()},
                     {area.right(), area.bottom()}};
    // The right knob stays while the trash can shows, so the player can still pull the stretch
    // open again.
    const bool isDeleted = isSqueezed();
    trashcan->object().SetActive(isDeleted);
    moveHandle->object().SetActive(!isDeleted);
    for (EditorHandle* handle : {upHandle.get(), downHandle.get()})
        handle->object().SetActive(!isDeleted && !isZeroHeight);
}
