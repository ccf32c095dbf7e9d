/*
 * Lays a sine wave over the selected stretch, with a fade at each end. The knobs only change the
 * settings, from which GetWave gives height and slope at any place. UpdateWhoopsLine draws the
 * outcome from it and CreateClip builds the real track points from it, so both follow the same
 * wave. The track is changed when OnClickApply hands the clip to the editor.
 */
#include "game/editor/HUDSculptWhoopsTool.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

using namespace Engine;
using namespace LevelEditor;

ENGINE_TYPE(HUDSculptWhoopsTool)

namespace {

constexpr float shortestPeriod = 0.5f, longestPeriod = 50;
constexpr float farthestOffset = 50;
constexpr float fullFade = 5;  // a fade as wide as this ends in the bare track, a narrower one on the way
constexpr float smoothHandleHeight = 552;

// The knob for the largest bumps stands this far above the middle of the stretch.
float AmplitudeRoom(const Editor& editor) {
    return editor.camera.hudSize.y / 4;
}

}  // namespace

void HUDSculptWhoopsTool::OnSelectionChanged() {
    inputOffset = 0;
    const float both = settings.smoothLeft + settings.smoothRight, width = selection().area().width;
    // The two fades must fit into the stretch together. If not, both shrink in proportion: 30 and
    // 10 in a width of 20 become 15 and 5.
    if (selection().isZeroWidth() || both <= width) return;
    settings.smoothLeft *= width / both;
    settings.smoothRight *= width / both;
}

// The wave is anchored in world coordinates, so its offset has to travel along with the stretch to
// keep the bumps in the same place on it.
void HUDSculptWhoopsTool::OffsetSelection(const Vector3& offset) {
    settings.offset += offset.x;
    OnSelectionChanged();
}

void HUDSculptWhoopsTool::ApplyToolSettings(const Change::ISettings& kept) {
    // The cast is to a reference, so settings of another tool's type would throw std::bad_cast.
    settings = dynamic_cast<const WhoopsToolSettings&>(kept);
}

// --- The bumps

float HUDSculptWhoopsTool::GetAmplitudeScale(float x) const {
    const auto fade = [](float distance, float width) {
        // Without a width there is no fade, and no division by zero below.
        if (width <= TrackClip::halfEpsilon || distance >= width) return 1.0f;
        // A fade 10 wide gives 0 at the edge and 0.5 halfway. One only 2 wide has 2/5 of the
        // effect: 0.6 at the edge, 0.8 halfway.
        return 1 - std::min(width / fullFade, 1.0f) * (1 - std::max(distance, 0.0f) / width);
    };
    return fade(x - selection().left(), settings.smoothLeft) *
           fade(selection().right() - x, settings.smoothRight);
}

HUDSculptWhoopsTool::Wave HUDSculptWhoopsTool::GetWave(float x) const {
    const float turns = 2 * std::numbers::pi_v<float> / settings.period;
    const float angle = (x - settings.offset) * turns, size = GetAmplitudeScale(x) * settings.amplitude;
    // The slope is the derivative of the sine, with the fade taken as constant at x. CreateClip
    // needs it to tilt the handles.
    return {size * std::sin(angle), size * std::cos(angle) * turns};
}

TrackClip HUDSculptWhoopsTool::CreateClip() const {
    TrackClip clip = TrackClip::CreateFromTrack(trackData(), selection().area());
    // A point on top of each bump, at the bottom of each dip, and halfway between them.
    const float quarter = settings.period / 4;
    // Rounds down also left of the offset. With a quarter of 2 and a left end 1 before the offset,
    // this gives -1 and the loop starts at 0, the offset itself; cutting off the fraction would
    // skip that point.
    const auto count = [&](float x) { return static_cast<int>(std::floor((x - settings.offset) / quarter)); };
    // With offset 0, period 8 and a clip from 3 to 9, i runs from 2 to 4 and the points lie at 4,
    // 6 and 8. They are added before anything is raised, so they start out on the unchanged track.
    for (int i = count(clip.absoluteLeft()) + 1; i <= count(clip.absoluteRight()); ++i)
        clip.EnsureTrackPointAt(settings.offset + static_cast<float>(i) * quarter);
    for (const auto& point : clip.trackPoints) {
        const Wave wave = GetWave(point->position.x);
        point->position.y += wave.height;
        Vector3 &left = point->controlLocalLeft, &right = point->controlLocalRight;
        // The outer handles belong to the track beside the stretch.
        if (point != clip.trackPoints.front()) left.y += left.x * wave.slope;
        // At a slope of 0.5 a right handle reaching 3 ahead rises by 1.5, and a left one reaching
        // 3 back sinks by as much, so the wave adds no kink.
        if (point != clip.trackPoints.back()) right.y += right.x * wave.slope;
    }
    return clip;
}

// --- What the player does

void HUDSculptWhoopsTool::OnMoveAmplitude(Vector2 place) {
    // Measured on the board and not in metres, so the knob's travel is the same at any zoom: a
    // quarter of the board's height stands for the largest amplitude.
    const float above = place.y - editor().selectionOnHUD().centre().y;
    settings.amplitude =
        std::clamp(above / AmplitudeRoom(editor()), 0.0f, 1.0f) * settings.largestAmplitude();
}

void HUDSculptWhoopsTool::OnMovePeriod(Vector2 place) {
    const float middle = selection().area().centre().x;
    const float period = std::clamp(editor().FromHUD(place).x - middle, shortestPeriod, longestPeriod);
    // The bumps spread from the middle, where the player looks.
    settings.offset = middle - (middle - settings.offset) * period / settings.period;
    settings.period = period;
    settings.amplitude = std::min(settings.amplitude, settings.largestAmplitude());
}

void HUDSculptWhoopsTool::OnMoveOffset(Vector2 place) {
    const float way = editor().FromHUD(place).x - selection().area().centre().x;
    const float offset = std::clamp(way, -farthestOffset, farthestOffset);
    // Only the change since the last call is added, as the offset already holds earlier shifts: a
    // knob going from 10 to 12 moves the bumps by 2.
    settings.offset += offset - std::exchange(inputOffset, offset);
}

void HUDSculptWhoopsTool::OnMoveLeftSmooth(Vector2 place) {
    const float width = selection().area().width;
    settings.smoothLeft = std::clamp(editor().FromHUD(place).x - selection().left(), 0.0f, width);
    // The fade being dragged wins and the other gives way: in a width of 20, pulling the left one
    // to 15 cuts a right one of 8 down to 5.
    settings.smoothRight = std::min(settings.smoothRight, width - settings.smoothLeft);
}

void HUDSculptWhoopsTool::OnMoveRightSmooth(Vector2 place) {
    const float width = selection().area().width;
    settings.smoothRight = std::clamp(selection().right() - editor().FromHUD(place).x, 0.0f, width);
    settings.smoothLeft = std::min(settings.smoothLeft, width - settings.smoothRight);
}

void HUDSculptWhoopsTool::OnClickApply() {
    if (selection().isZeroWidth()) return;
    Change change;
    change.clipAfter = CreateClip();
    change.areaBefore = change.clipAfter.selectedArea;
    // A copy, so that later turns of the knobs do not alter what the change holds. Before and
    // after are the same, since applying leaves the settings alone.
    change.toolSettingsBefore = change.toolSettingsAfter = std::make_shared<WhoopsToolSettings>(settings);
    // The stretch stays selected if the editor does not take the change.
    if (editor().Do(std::move(change))) editor().Deselect();
}

// --- What he sees

void HUDSculptWhoopsTool::Refresh() {
    const Rect area = editor().selectionOnHUD();
    const float metre = editor().camera.unitsPerMetre();
    const Vector2 centre = area.centre(), below(centre.x, area.bottom());

    const float amplitude = settings.amplitude / settings.largestAmplitude() * AmplitudeRoom(editor());
    const Vector2 amplitudeKnob(area.left(), centre.y + amplitude);
    amplitudeHandle->PlaceAt(amplitudeKnob);
    amplitudeLine->points = {{area.left(), centre.y}, amplitudeKnob};

    const Vector2 periodKnob = below + Vector2(settings.period * metre, 0);
    periodHandle->PlaceAt(periodKnob);
    periodLine->points = {below, periodKnob};
    // Shows how far the knob has been pulled and not the wave's own offset, so it is back in the
    // middle after a new selection.
    offsetHandle->PlaceAt(below + Vector2(inputOffset * metre, 0));

    const auto placeSmooth = [&](EditorHandle& handle, HandleLine& line, float x) {
        const Vector2 onTrack = editor().ToHUD({x, trackData().GetElevation(x), 0});
        handle.PlaceAt({onTrack.x, smoothHandleHeight});
        line.points = {{onTrack.x, smoothHandleHeight}, onTrack};
    };
    placeSmooth(*leftSmoothHandle, *leftSmoothLine, selection().left() + settings.smoothLeft);
    placeSmooth(*rightSmoothHandle, *rightSmoothLine, selection().right() - settings.smoothRight);
    PlaceInSelection(*applyButton);
    UpdateWhoopsLine();
}

void HUDSculptWhoopsTool::UpdateWhoopsLine() {
    const Rect visible = ClampRectToScreen(selection().area(), 0.1f);
    const float unit = 1 / editor().camera.unitsPerMetre();
    // Sixteen points to a wave, but no closer than 1.5 and no farther apart than 6 units of the
    // board, whatever the zoom.
    const float step = std::clamp(settings.period / 16, 1.5f * unit, 6 * unit);
    whoopsLine->points.clear();
    // Goes up to one step too far, and the min below pulls that last point back, so the line ends
    // exactly at the right edge: from 0 to 1 in steps of 0.3 it takes 0, 0.3, 0.6, 0.9 and 1.
    for (float x = visible.left(); x < visible.right() + step; x += step) {
        const float place = std::min(x, visible.right());
        const float height = trackData().GetElevation(place) + GetWave(place).height;
        whoopsLine->points.push_back(editor().ToHUD({place, height, 0}));
    }
}
