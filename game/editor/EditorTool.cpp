/*
 * Gives the editor's tools their shared behaviour: access to the selection and the track, a
 * preview, and the placing of handles and buttons. The preview wraps the clip that a tool offers
 * in a temporary Change and applies it to the track it is given, so the screen shows what such a
 * Change would do.
 */
#include "game/editor/EditorTool.h"

#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/TrackUtil.h"

#include <algorithm>

namespace LevelEditor {

TrackSelection& EditorTool::selection() const {
    return editor().selection;
}

const TrackData& EditorTool::trackData() const {
    return editor().trackData();
}

void EditorTool::Preview(TrackData& track) {
    if (!selection().hasSelection()) return;
    auto clip = GetMergedTrackClip(true);
    // A tool that does nothing at the moment offers no clip, and the track stays as it is.
    if (!clip) return;
    Change change;
    // Has to be read before the next line moves the clip away.
    change.areaBefore = clip->selectedArea;
    change.clipAfter = std::move(*clip);
    change.DoOnTrackData(track);
}

bool EditorTool::hasWork() const {
    return selection().hasSelection() && !selection().isZeroWidth();
}

void EditorTool::Show(bool isShown) {
    object().SetActive(isShown);
    // Places the handles at once, so that they do not appear where they were last.
    if (isShown) Refresh();
}

Engine::Rect EditorTool::ClampRectToScreen(const Engine::Rect& area, float relativeMargin) const {
    const Engine::Rect visible = editor().camera.visibleArea();
    const float margin = visible.width * relativeMargin;
    const auto onLap = [&](float worldX) {
        return TrackUtil::ToLocalLapX(trackData(), worldX, selection().lap);
    };
    // Both edges stay within the area and the right one never falls before the left. An area
    // wholly off the screen thus shrinks to zero width at its nearer edge instead of turning
    // negative.
    const float left = std::clamp(onLap(visible.left() - margin), area.left(), area.right());
    const float right = std::clamp(onLap(visible.right() + margin), left, area.right());
    return {left, area.y, right - left, area.height};
}

void EditorTool::PlaceInSelection(Engine::Rectangle& button) const {
    constexpr float distance = 106;  // from the knobs at its edges, so that a finger meets only one of them
    const Engine::Rect area = editor().selectionOnHUD();
    const float left = area.left() + distance, right = area.right() - distance;
    const float width = editor().camera.hudSize.x;
    const bool isRoomBehind = area.right() + 2 * distance < width;
    // On a board 1000 wide, a selection from 300 to 400 leaves no room between its knobs (406 to
    // 294), so the button goes behind it at 506. Near the right edge it goes in front instead.
    const float x = left < right   ? std::clamp(width / 2, left, right)
                    : isRoomBehind ? area.right() + distance
                                   : area.left() - distance;
    button.SetPosition({x, button.position().y});
}

}  // namespace LevelEditor
