/*
 * Draws the poles and banners at both ends of the track and lets the finish be dragged. FindPole
 * computes the place of each from the camera and the track, and both OnLateFrame and Draw use it,
 * so that sign, handle and drawing agree. While the finish moves, OnMove writes the lap offset
 * straight into the level's track; OnRelease then reports the changed track once.
 */
#include "game/editor/HUDOffsetEndMarker.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using LevelEditor::Editor;

ENGINE_TYPE(HUDOffsetEndMarker)

namespace {

constexpr float bannerWidth = 100, smallestBanner = 56;

struct Pole {
    Vector2 foot;
    Rect banner;
};

Pole FindPole(const Editor& editor, float x, bool isFinish) {
    constexpr float height = 10, bannerHeight = 3;  // metres
    // At 20 units per metre the banner is 60 high; at 10 it would be 30 and gets the smallest
    // size, 56.
    const float metre = editor.camera.unitsPerMetre(),
                bannerSize = std::clamp(bannerHeight * metre, smallestBanner, bannerWidth);
    const Vector2 foot =
        editor.camera.TransformWorldPointToHUD({x, editor.intermediateTrackData().GetElevation(x)});
    const float highest = editor.camera.hudSize.y - editor.overlay->replayList->coveredHeight();
    // The pole stays below the replay list where it can. The outer max wins over that, so the
    // banner never sinks below the foot of its pole.
    const float top = std::max(std::min(foot.y + height * metre, highest), foot.y + bannerSize);
    // The finish banner hangs to the left of its pole and the one at the start to the right, both
    // towards the track.
    const float left = isFinish ? foot.x - bannerWidth : foot.x;
    return {foot, {left, top - bannerSize, bannerWidth, bannerSize}};
}

Pole Start(const Editor& editor) {
    return FindPole(editor, 0, false);
}

Pole Finish(const Editor& editor) {
    const TrackData& track = editor.intermediateTrackData();
    return FindPole(editor, track.totalTrackLength() + track.lapOffset, true);
}

}  // namespace

void HUDOffsetEndMarker::OnMove(Vector2 place) {
    constexpr float snapDistance = 1;
    TrackData& track = editor().levelData.trackData;
    // The handle sits at the centre of the banner, and the pole half a width to the right of it.
    const float x = editor().camera.TransformHUDPointToWorld(place + Vector2(bannerWidth / 2, 0)).x;
    const float farthest = TrackData::maxLapOffset * track.lapLength();
    const float offset = std::clamp(x - track.totalTrackLength(), -farthest, farthest);
    // Near zero the offset snaps: with a track of 300 m, a pole at 300.8 gives 0, one at 301.5
    // keeps 1.5.
    track.lapOffset = std::abs(offset) <= snapDistance ? 0 : offset;
    editor().MarkAsDirty();
}

void HUDOffsetEndMarker::OnRelease() {
    editor().OnTrackChanged();
}

void HUDOffsetEndMarker::OnLateFrame() {
    flag->SetPosition(Start(editor()).banner.centre());
    handle->PlaceAt(Finish(editor()).banner.centre());
}

void HUDOffsetEndMarker::Draw(Brush& brush) {
    constexpr float poleWidth = 8;
    constexpr int squares = 4;  // each way
    const auto add = [&](const Rect& place, const Colour& colour) {
        brush.Add({.place = place, .top = colour, .bottom = colour});
    };
    const Colour ink = Style::ColourOf("ink");
    const Pole start = Start(editor()), finish = Finish(editor());
    for (const auto& [foot, banner] : {start, finish})
        add({foot.x - poleWidth / 2, foot.y, poleWidth, banner.top() - foot.y}, ink);
    // The banners come after the poles and so cover their upper ends.
    add(start.banner, Style::ColourOf("lagoon"));
    add(finish.banner, Colour::white);
    const Vector2 square = finish.banner.size() / static_cast<float>(squares);
    for (int i = 0; i < squares * squares; ++i) {
        const int column = i % squares, row = i / squares;
        const Vector2 corner = square * Vector2(column, row);
        if ((column + row) % 2 == 0)
            add({finish.banner.x + corner.x, finish.banner.y + corner.y, square.x, square.y}, ink);
    }
}
