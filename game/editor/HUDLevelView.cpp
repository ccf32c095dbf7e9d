/*
 * Turns fingers, wheel and keys on the board into camera moves and selections. The first finger
 * registers a drag with the overlay and decides by what lies below it whether it selects or pans;
 * a second one turns either into a pan with zoom. The registration ends when the last finger lifts
 * or the board is hidden. OnFrame measures how fast the board was panned and lets it glide on once
 * the state is idle.
 */
#include "game/editor/HUDLevelView.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/TrackUtil.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using LevelEditor::Editor;

namespace TrackUtil = LevelEditor::TrackUtil;

ENGINE_TYPE(HUDLevelView)

HUDEditor& HUDLevelView::overlay() const {
    return *object().FindInParents<HUDEditor>();
}

Vector2 HUDLevelView::PlaceOf(const Vector2& pixel) const {
    return PointerEvent::PlaceIn(*overlay().board, pixel, *object().FindInParents<Canvas>()->viewer());
}

bool HUDLevelView::IsTouchingTrack(const Vector2& world) const {
    const TrackData& track = editor().trackData();
    // The laps lie one behind the other, the end excluded: three laps of 100 m take x from 0 to
    // just below 300.
    if (world.x < 0 || world.x >= track.lapLength() * static_cast<float>(track.laps)) return false;
    return std::abs(world.y - track.GetElevation(world.x)) <= overlay().fingerWidth() / 2;
}

void HUDLevelView::BeginSelection(const Vector2& world) {
    const TrackData& track = editor().trackData();
    editor().Deselect();
    editor().selection.lap = std::min(TrackUtil::GetLapFromPosition(track, world.x), track.laps - 1);
    selectionStart = TrackUtil::ToLocalLapX(track, world.x, editor().selection.lap);
}

// Must run whenever the set of fingers changes. If the first of two lifts, the other becomes the
// front one, and without a new grabbed place the board would jump to it.
void HUDLevelView::Grab() {
    state = State::PanZoom;
    grabbed = editor().camera.TransformHUDPointToWorld(fingers.front().place);
}

void HUDLevelView::OnBeginDrag(const PointerEvent& event) {
    if (fingers.size() == 2) return;
    const Vector2 place = PlaceOf(event.start);
    // A second finger shares the registration of the first, so it asks for none. Grab also ends a
    // selection that was being drawn.
    if (!fingers.empty()) {
        fingers.push_back({event.finger, place});
        return Grab();
    }
    if (!overlay().inputEnabled() || !overlay().RegisterDrag(object())) return;
    fingers.push_back({event.finger, place});
    panMomentum = panned = {};
    Grab();
    if (!IsTouchingTrack(grabbed)) return;
    state = State::Selecting;
    BeginSelection(grabbed);
}

void HUDLevelView::OnDrag(const PointerEvent& event) {
    const auto finger = std::ranges::find(fingers, event.finger, &Finger::id);
    if (finger == fingers.end()) return;
    const auto distance = [&] {
        return glm::distance(fingers[0].place, fingers[1].place) / editor().camera.unitsPerMetre();
    };
    // Both distances are measured before ZoomIn changes the scale, so their difference is only
    // what the fingers did.
    const float before = fingers.size() == 2 ? distance() : 0;
    finger->place = PlaceOf(event.position);
    if (fingers.size() == 2) ZoomIn(distance() - before, (fingers[0].place + fingers[1].place) / 2.0f);

    const Vector2 world = editor().camera.TransformHUDPointToWorld(fingers.front().place);
    if (state == State::Selecting) {
        const float x = TrackUtil::ToLocalLapX(editor().trackData(), world.x, editor().selection.lap);
        editor().Select(std::min(selectionStart, x), std::max(selectionStart, x));
    } else if (finger == fingers.begin()) {
        // Brings the grabbed place back below the finger: grabbed at x = 10 and now over 12, the
        // camera goes 2 m to the left.
        editor().camera.position += grabbed - world;
        panned += grabbed - world;
    }
}

void HUDLevelView::OnEndDrag(const PointerEvent& event) {
    if (std::erase_if(fingers, [&](const Finger& finger) { return finger.id == event.finger; }) == 0) return;
    if (!fingers.empty()) return Grab();
    state = State::Idle;
    overlay().UnregisterDrag(object());
}

void HUDLevelView::OnHide() {
    // Fingers are left only while a drag is registered, so this unregisters once or not at all,
    // and an OnEndDrag that comes later finds no finger and returns.
    if (!std::exchange(fingers, {}).empty()) overlay().UnregisterDrag(object());
    state = State::Idle;
    panMomentum = panned = {};
}

void HUDLevelView::OnClick(const PointerEvent& event) {
    if (state != State::Idle || !overlay().IsPress(event)) return;
    const Vector2 world = editor().camera.TransformHUDPointToWorld(PlaceOf(event.position));
    if (!IsTouchingTrack(world)) return editor().Deselect();
    BeginSelection(world);
    // A tap selects a stretch without width.
    editor().Select(selectionStart, selectionStart);
}

void HUDLevelView::ZoomIn(float distance, const Vector2& place) {
    auto& camera = editor().camera;
    camera.ZoomAt(place, camera.orthographicSize - distance);
}

void HUDLevelView::OnWheel(float notches) {
    if (overlay().inputEnabled()) ZoomIn(notches, PlaceOf(Touches::mouse()));
}

void HUDLevelView::OnFrame() {
    const auto isHeld = [](std::initializer_list<Key> keys) {
        return std::ranges::any_of(keys, Keys::isHeld);
    };
    // Time in sixtieths of a second, so that speeds don't depend on the frame rate: a frame of
    // 1/30 s counts as 2.
    const float frames = static_cast<float>(Application::Current().clock.unscaledFrameTime) * 60;
    auto& camera = editor().camera;
    const float in = isHeld({Key::Plus, Key::PadPlus, Key::Equals}) ? frames : 0;
    const float out = isHeld({Key::Minus, Key::PadMinus}) ? frames : 0;
    if (in != out && overlay().inputEnabled()) ZoomIn(in - out, camera.hudSize / 2.0f);

    // Who holds the board still before he lets go wants it to stay there.
    if (state != State::Idle && frames > 0) panMomentum = std::exchange(panned, Vector2(0)) / frames;
    // The squared length is compared, so the glide ends below about 0.03 m per 1/60 s.
    if (state != State::Idle || glm::dot(panMomentum, panMomentum) <= 0.001f) return;
    camera.position += panMomentum * frames;
    // A frame of 1/60 s takes a twelfth of the speed. From 0.2 s on the factor would be negative
    // and throw the board back, hence the lower limit of 0.
    panMomentum *= std::max(1 - frames * 5 / 60, 0.0f);
}
