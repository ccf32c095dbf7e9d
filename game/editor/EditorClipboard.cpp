/*
 * Turns edits of the selected stretch into a Change, which names the area to replace and the clip
 * that takes its place, and hands it to Editor::Do. The selection moves on only when Do accepts
 * the change.
 */
#include "game/editor/EditorClipboard.h"

#include "game/editor/Editor.h"
#include "game/menus/AlertPopup.h"

namespace LevelEditor {

bool EditorClipboard::canCopy() const {
    return editor.selection.hasSelection() && !editor.selection.isZeroWidth();
}

bool EditorClipboard::canPaste() const {
    return editor.selection.hasSelection() && clipboardClip;
}

void EditorClipboard::Copy() {
    if (canCopy()) clipboardClip = TrackClip::CreateFromTrack(editor.trackData(), editor.selection.area());
}

void EditorClipboard::Remove(bool moveClipToClipboard) {
    if (!canCopy()) return;
    const TrackData& track = editor.trackData();
    // What counts is the lap that would be left, so 60 m less a selection of 25 m is judged as 35
    // m.
    if (track.lapLength() - editor.selection.area().width < TrackData::minTrackLength) {
        AlertPopup::Show(AlertPopup::Type::Ok, "HUD/Editor/TrackTooShortTitle",
                         "HUD/Editor/TrackTooShortText");
        return;
    }
    if (moveClipToClipboard) Copy();
    Change change;
    change.areaBefore = Change::ClampToInside(editor.selection.area(), track);
    const float place = change.areaBefore.left();
    // A clip without width at the left edge: the stretch goes and nothing fills its place.
    change.clipAfter.selectedArea = {place, change.areaBefore.y, 0, 0};
    if (!editor.Do(std::move(change))) return;
    // A cut selects a sliver of two epsilon around the seam, so that a paste can follow there.
    if (moveClipToClipboard)
        editor.Select(place - TrackClip::epsilon, place + TrackClip::epsilon);
    else
        editor.Deselect();
}

void EditorClipboard::Insert(bool isMirrored, bool overWriteSelection) {
    if (!canPaste()) return;
    Change change;
    change.areaBefore = editor.selection.area();
    // Without width the change replaces nothing, and the clip goes in at the left edge.
    if (!overWriteSelection) change.areaBefore.width = 0;
    change.edgeHandlingMode = Change::EdgeHandlingMode::Elevate;
    change.clipAfter = *clipboardClip;
    if (isMirrored) change.clipAfter.Flip();
    // Measured after the flip, from the edge the clip has then: from 30 to a selection at 50 it
    // moves by 20.
    change.clipAfter.OffsetPosition({editor.selection.left() - change.clipAfter.selectedArea.left(), 0, 0});
    // Has to be read before the change is moved into Do.
    const float end = change.clipAfter.selectedArea.right();
    if (editor.Do(std::move(change))) editor.SelectPlace(end);
}

}  // namespace LevelEditor
