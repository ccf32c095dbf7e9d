#include "game/editor/HUDSculptEndMarker.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"

#include <algorithm>
#include <utility>

using namespace Engine;
using namespace LevelEditor;

ENGINE_TYPE(HUDSculptEndMarker)

void HUDSculptEndMarker::OnCreate() {
    Service<Editor>().onPreview.Add(*this, [this](TrackData& track) {
        if (newX) CreateChange().DoOnTrackData(track);
    });
}

void HUDSculptEndMarker::OnGrab() {
    Service<Editor>().Deselect();
}

void HUDSculptEndMarker::OnMove(Vector2 place) {
    Editor& editor = Service<Editor>();
    const float shortest = editor.trackData().left() + TrackData::minTrackLength;
    newX = std::max(editor.camera.TransformHUDPointToWorld(place).x, shortest);
    editor.MarkAsDirty();
}

void HUDSculptEndMarker::OnRelease() {
    if (!newX) return;
    Change change = CreateChange();
    newX.reset();
    Service<Editor>().Do(std::move(change));
    Service<Editor>().MarkAsDirty();
}

Change HUDSculptEndMarker::CreateChange() const {
    const TrackData& track = Service<Editor>().trackData();
    const float oldX = track.right();
    Change change;
    change.updateSelection = false;
    change.clipAfter = TrackClip::CreateFromTrack(track, {std::min(*newX, oldX), 0, 0, 0});
    change.areaBefore = Rect::FromEdges(change.clipAfter.absoluteLeft(), 0, oldX, 0);
    TrackPoint& end = *change.clipAfter.trackPoints.back();
    end.controlLocalRight = {1, 0, 0};
    if (*newX - oldX < TrackClip::epsilon) return change;

    TrackPoint added = end;
    added.position.x = *newX;
    end.controlLocalRight.x = (*newX - oldX) / 3;
    added.controlLocalLeft = -end.controlLocalRight;
    change.clipAfter.AddTrackPoint(added);
    return change;
}

void HUDSculptEndMarker::OnLateFrame() {
    constexpr Vector2 aboveTrack(0, 64);
    const Editor& editor = Service<Editor>();
    const Vector2 end(editor.intermediateTrackData().points.back()->position);
    handle->PlaceAt(editor.camera.TransformWorldPointToHUD(end) + aboveTrack);
}
