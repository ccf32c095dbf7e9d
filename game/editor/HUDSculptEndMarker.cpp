/*
 * Lets the player drag the end of the lap and keeps the knob for it on the board. OnMove turns the
 * knob's place into newX; while that is set, the preview callback and OnRelease both build their
 * Change with CreateChange, so the preview and the final edit follow the same rules. OnFrame
 * scrolls the camera while the knob is held beyond the free room, and OnLateFrame puts the knob
 * over the end of the lap again.
 */
#include "game/editor/HUDSculptEndMarker.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

using namespace Engine;
using namespace LevelEditor;

ENGINE_TYPE(HUDSculptEndMarker)

namespace {

constexpr Vector2 aboveTrack(0, 64);

// Where nothing covers the knob.
Rect RoomOnBoard(const Editor& editor) {
    const Vector2 size = editor.camera.hudSize;
    const float left = editor.overlay->tooltips->areVisible ? 430 : 270;  // beside the tools, and their tips
    const float above = editor.overlay->replayList->coveredHeight() + 70;
    return Rect::FromEdges(left, 190, size.x - 110, size.y - above);
}

Vector2 EndOfLap(const Editor& editor) {
    return Vector2(editor.intermediateTrackData().points.back()->position);
}

float ShortestEnd(const Editor& editor) {
    return editor.trackData().left() + TrackData::minTrackLength;
}

}  // namespace

void HUDSculptEndMarker::OnCreate() {
    editor().onPreview.Add(*this, [this](TrackData& track) {
        if (newX) CreateChange().DoOnTrackData(track);
    });
}

// Moves the camera and not the knob: the end of the lap comes to lie 64 units below where the knob
// stands, so a drag from the edge of the screen starts at the true end.
void HUDSculptEndMarker::ShowEnd() {
    auto& camera = editor().camera;
    const Vector2 knob = handle->object().Find<Rectangle>()->position();
    camera.position += EndOfLap(editor()) - camera.TransformHUDPointToWorld(knob - aboveTrack);
}

void HUDSculptEndMarker::OnGrab() {
    ShowEnd();
    editor().Deselect();
}

void HUDSculptEndMarker::OnMove(Vector2 place) {
    // Stays unclamped, because OnFrame compares it with the room to decide whether to scroll.
    held = place.x;
    const Rect room = RoomOnBoard(editor());
    const float x = std::clamp(held, room.left(), room.right());
    newX = std::max(editor().camera.TransformHUDPointToWorld({x, 0}).x, ShortestEnd(editor()));
    editor().MarkAsDirty();
}

void HUDSculptEndMarker::OnRelease() {
    if (!newX) return;
    // Must come before the reset, as CreateChange reads newX.
    Change change = CreateChange();
    newX.reset();
    editor().Do(std::move(change));
    editor().MarkAsDirty();
}

Change HUDSculptEndMarker::CreateChange() const {
    const TrackData& track = editor().trackData();
    const float oldX = track.right();
    Change change;
    change.updateSelection = false;
    // Cutting from 100 to 80 puts the clip at 80 in place of 80 to 100. Extending to 130 starts
    // with an area of no width at 100.
    change.clipAfter = TrackClip::CreateFromTrack(track, {std::min(*newX, oldX), 0, 0, 0});
    change.areaBefore = Rect::FromEdges(change.clipAfter.absoluteLeft(), 0, oldX, 0);
    TrackPoint& end = *change.clipAfter.trackPoints.back();
    end.controlLocalRight = {1, 0, 0};
    if (*newX - oldX < TrackClip::epsilon) return change;

    TrackPoint added = end;
    added.position.x = *newX;
    // Handles of a third of the run make it straight and level: from 100 to 130 they are 10 and
    // -10.
    end.controlLocalRight.x = (*newX - oldX) / 3;
    added.controlLocalLeft = -end.controlLocalRight;
    change.clipAfter.AddTrackPoint(added);
    return change;
}

void HUDSculptEndMarker::OnFrame() {
    constexpr float pace = 900;  // units of the board a second
    if (!newX) return;
    const Rect room = RoomOnBoard(editor());
    // To the left the scrolling ends at the shortest lap, or the board would run on while the end
    // stands still.
    const bool isBeyond = held > room.right(), isBefore = held < room.left() && *newX > ShortestEnd(editor());
    if (!isBeyond && !isBefore) return;
    auto& camera = editor().camera;
    const float way = pace * static_cast<float>(Application::Current().clock.unscaledFrameTime);
    camera.position.x += (isBeyond ? way : -way) / camera.unitsPerMetre();
    // The camera has moved beneath the held knob, so newX has to be worked out again.
    OnMove({held, 0});
}

void HUDSculptEndMarker::OnLateFrame() {
    const Rect room = RoomOnBoard(editor());
    const Vector2 place = editor().camera.TransformWorldPointToHUD(EndOfLap(editor())) + aboveTrack;
    handle->PlaceAt(glm::clamp(place, {room.left(), room.bottom()}, {room.right(), room.top()}));
    constexpr float besideTools = 610;  // its tip reaches far to the left
    const HUDEditor& overlay = *editor().overlay;
    const bool isWanted =
        overlay.tooltips->areVisible || (overlay.isHelping() && overlay.replayList->rides().empty());
    tip->SetActive(isWanted && handle->object().Find<Rectangle>()->position().x > besideTools);
    ShowLength();
}

void HUDSculptEndMarker::ShowLength() {
    const TrackData& track = editor().intermediateTrackData();
    const int metres = static_cast<int>(std::lround(track.totalTrackLength() + track.lapOffset));
    // An empty shownLength differs from any number, so the first call sets the text; later ones do
    // so only when the rounded length changes.
    if (std::exchange(shownLength, metres) != metres) length->SetParameter("METRES", std::to_string(metres));
}
