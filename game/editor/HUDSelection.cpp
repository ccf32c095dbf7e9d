/*
 * Shows the editor's selection and lets two knobs change it. Nothing about the stretch is kept
 * here: a drag passes new edges to the editor, and the knobs' places and the drawing are worked
 * out anew from the selection that it then holds. Both take heights from the intermediate track
 * data, so they agree with each other.
 */
#include "game/editor/HUDSelection.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using LevelEditor::Editor;

ENGINE_TYPE(HUDSelection)

void HUDSelection::OnCreate() {
    // Each knob moves its own edge and stops at the other one. With the right edge at 20, dragging
    // the left knob to 25 selects 20 to 20, so the edges never swap.
    leftHandle->onMove.Add(*this, [this](const Vector2& place) {
        const float right = editor().selection.right();
        editor().Select(std::min(editor().FromHUD(place).x, right), right);
    });
    rightHandle->onMove.Add(*this, [this](const Vector2& place) {
        const float left = editor().selection.left();
        editor().Select(left, std::max(editor().FromHUD(place).x, left));
    });
}

void HUDSelection::OnLateFrame() {
    const bool isShown = editor().selection.hasSelection();
    const auto place = [&](EditorHandle& knob, float x) {
        constexpr float usualHeight = 184,
                        distance = 100;  // from the track, where the tools have their knobs
        knob.object().SetActive(isShown);
        if (!isShown) return;
        const Vector2 onTrack = editor().ToHUD({x, editor().intermediateTrackData().GetElevation(x), 0});
        // A knob that would come too near the track goes 100 beyond it instead. With the track at
        // 150 it is only 34 from 184, so the knob is put at 250.
        const bool isFree = std::abs(onTrack.y - usualHeight) >= distance;
        knob.PlaceAt({onTrack.x, isFree ? usualHeight : onTrack.y + distance});
    };
    place(*leftHandle, editor().selection.left());
    place(*rightHandle, editor().selection.right());
}

void HUDSelection::Draw(Brush& brush) {
    constexpr float edge = 4;
    if (!editor().selection.hasSelection()) return;
    // As high as the player sees the track, also while he pulls at it.
    LevelEditor::TrackSelection stretch = editor().selection;
    // Fitted on a copy, so that drawing leaves the editor's selection as it is.
    stretch.FitHeight(editor().intermediateTrackData());
    const Rect area = editor().AreaOnHUD(stretch.area());
    const float height = editor().camera.hudSize.y;
    const auto add = [&](const Rect& place, const Colour& tint) {
        brush.Add({.place = place, .top = tint, .bottom = tint});
    };
    const Colour band = Style::ColourOf("goTop"), line = Style::ColourOf("sunLip");
    add({area.x, 0, area.width, height}, band.WithOpacity(0.26f));
    add(area, band.WithOpacity(0.34f));
    for (const float x : {area.left(), area.right()}) add({x - edge / 2, 0, edge, height}, line);
}
