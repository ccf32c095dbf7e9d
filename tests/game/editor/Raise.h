#pragma once

#include "engine/data/Service.h"
#include "game/editor/Editor.h"

#include <gtest/gtest.h>

/// Makes a hill of a point on the track in the editor, as high as told and twice as wide as `reach`.
inline void Raise(float x, float height, float reach = 5) {
    using namespace LevelEditor;
    Editor& editor = Engine::Service<Editor>();
    editor.Select(x - reach, x + reach);
    Change change;
    change.clipAfter = TrackClip::CreateFromTrack(editor.trackData(), editor.selection.area());
    change.areaBefore = change.clipAfter.selectedArea;
    change.clipAfter.EnsureTrackPointAt(x)->position.y += height;
    ASSERT_TRUE(editor.Do(std::move(change)));
    editor.Deselect();
}
