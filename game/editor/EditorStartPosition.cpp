/*
 * Keeps the place on the track where the next test ride begins and shows it as a bike with a pin
 * above it. Dragging only sets the wanted place; each late frame the bike moves towards it at a
 * limited speed and checks whether it can stand where it has come to. The last place that passed
 * is remembered, and start() hands that out, or a moment of the best ride when the bike follows
 * one. Positions are world x, with the gate at 0.
 */
#include "game/editor/EditorStartPosition.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"
#include "game/levels/Level.h"
#include "game/menus/Tooltip.h"
#include "game/simulation/PhysicsScale.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using LevelEditor::Editor;

ENGINE_TYPE(EditorStartPosition)

namespace {

// Whether the ground below a bike is even enough: neither too steep, nor with a bump between its wheels.
bool CanStand(const TrackData& track, float x) {
    constexpr float highestBump = 0.2f, mostDifference = 1.5f;  // metres
    // The left end always passes, whatever its ground looks like.
    if (x <= track.left()) return true;
    const float radii = PhysicsScale::rearWheelRadius() + PhysicsScale::frontWheelRadius();
    // The stretch reaches from the back of the rear wheel to the front of the front wheel, with x
    // midway between the axles.
    const float left = x - PhysicsScale::bikeWidth() / 2 - PhysicsScale::rearWheelRadius();
    const float length = PhysicsScale::bikeWidth() + radii;
    const float slope = (track.GetElevation(left + length) - track.GetElevation(left)) / length;
    const float middle = track.GetElevation(x);
    float lowest = middle, highest = middle;
    for (float way = 0; way <= length; way += Level::vertexSpacing) {
        const float height = track.GetElevation(left + way);
        // Measured against a line through the middle with the mean slope: on a slope of 0.5,
        // ground 1 m ahead may be up to 0.7 m higher than the middle. Dips are not refused here,
        // only by the total difference below.
        if (height > middle + (left + way - x) * slope + highestBump) return false;
        lowest = std::min(lowest, height);
        highest = std::max(highest, height);
    }
    return highest - lowest < mostDifference;
}

}  // namespace

void EditorStartPosition::OnCreate() {
    // All three are world x and have to shift together when the lap is moved, or the bike would
    // stand at another spot of the track. At the gate nothing shifts, as the gate stays at 0.
    editor().onOffset.Add(*this, [this](const Vector3& offset) {
        if (lastPossible <= 0) return;
        wanted.x += offset.x;
        ground += offset.x;
        lastPossible += offset.x;
    });
}

std::shared_ptr<LevelEditor::TestRide> EditorStartPosition::bestRide() const {
    return editor().overlay->replayList->GetReplay(0);
}

LevelEditor::RideStart EditorStartPosition::start() const {
    const bool isFlying = editor().overlay->flyingStart->isOn();
    // Only a bike that really follows the ride hands out the ride and its time. Otherwise x alone
    // counts, and a place before the start line becomes the gate.
    if (isFollowing && isPossible) return {.ride = bestRide(), .time = time, .isFlying = isFlying};
    return {.x = std::max(lastPossible, 0.0f), .isFlying = isFlying};
}

void EditorStartPosition::Reset() {
    wanted = {0, 0};
    ground = time = lastPossible = 0;
}

// --- The pin

float EditorStartPosition::pinHeight() const {
    constexpr float riderHeight = 2.3f;  // metres
    constexpr float distance = 44;
    return riderHeight * editor().camera.unitsPerMetre() + distance;
}

void EditorStartPosition::OnMove(Vector2 place) {
    constexpr float top = 0.75f, bottom = 0.1f;  // shares of the board's height
    constexpr float farAway = 100;               // from where the pin belongs
    const auto& camera = editor().camera;
    // Where the pin would hang over the bike as last shown, not over the finger.
    const float home = camera.TransformWorldPointToHUD(shown.place).y + pinHeight();
    const float share = place.y / camera.hudSize.y;
    // Two conditions begin the pull, but only the edge zones keep it up. On a board 1000 high, a
    // pin at 800 whose home is 750 is still being dragged along; with its home at 650 it is pulled
    // away, and stays so until it is back between 100 and 750.
    isPulledAway = (share >= top || share <= bottom) && (isPulledAway || std::abs(place.y - home) > farAway);
    wanted = camera.TransformHUDPointToWorld(place - Vector2(0, pinHeight()));
}

void EditorStartPosition::OnRelease() {
    // Let go over impossible ground, the bike is sent to the last place that passed and travels
    // there over the next frames.
    if (isPulledAway)
        Reset();
    else if (!isPossible)
        wanted.x = lastPossible;
    isDragged = isPulledAway = false;
}

// --- Its place

void EditorStartPosition::OnLateFrame() {
    // While pulled away the bike hangs under the finger and the track is not consulted, so the
    // last possible place stays as it was.
    if (isPulledAway)
        Show({wanted, 0}, false);
    else
        MoveAlong(editor().intermediateTrackData());
    const auto& camera = editor().camera;
    pin->PlaceAt(camera.TransformWorldPointToHUD(shown.place) + Vector2(0, pinHeight()));
    // Below the tools nobody could read what it is.
    constexpr float besideTools = 270;
    // Reads where the pin was put just above, so the order of the two matters.
    const bool isTold =
        editor().overlay->tooltips->areVisible && pin->object().Find<Rectangle>()->position().x > besideTools;
    pin->object().ForEach<Tooltip>([&](Tooltip& tip) { tip.object().SetActive(isTold); }, true);
    const bool isWarning = !isPossible && !isPulledAway;
    warning->SetActive(isWarning);
    picture->colour = Style::ColourOf(isWarning ? "red" : "ink");
}

void EditorStartPosition::MoveAlong(const TrackData& track) {
    constexpr float deepest = 0.2f;  // metres below a track that was raised since the ride
    // Keeps one and a half bike widths clear of the end of the last lap.
    const float end = track.right() * static_cast<float>(track.laps) - 1.5f * PhysicsScale::bikeWidth();
    // An edit has made its place impossible: it looks for the next one before it. On its way back to the last
    // possible one it only passes by.
    if (!isDragged && !isPossible && ground == wanted.x) wanted.x -= movementSpeed() * frameTime();
    const float x = std::clamp(Level::SnapToGridPositionX(wanted.x), track.left(), end);
    // During a drag the raw place of the finger is kept; afterwards the snapped and clamped one
    // replaces it, which lets the comparison with ground above come out equal.
    if (!isDragged) wanted.x = x;
    ground = MoveTowards(ground, x, movementSpeed() * frameTime());

    const auto best = bestRide();
    const bool isPassed = best && x > track.left() && PassesBy(best->replay, x);
    // The time keeps up even without a flying start, so switching that on finds the right moment
    // at once.
    if (isPassed) time = RideTowards(best->replay, time, x);
    if (isPassed && editor().overlay->flyingStart->isOn()) {
        const Pose pose = PoseIn(best->replay, time);
        // If the track was raised by more than 0.2 m over the ride there, the ride is given up for
        // this place and the bike goes on the ground.
        if (pose.place.y >= track.GetElevation(pose.place.x) - deepest) {
            isPossible = true;
            // Takes over the x of the pose, so that the bike goes on from there if it leaves the
            // ride.
            lastPossible = ground = pose.place.x;
            return Show(pose, true);
        }
    }
    // Judges where the bike is now, not where it is wanted, so the last possible place moves along
    // with it over good ground.
    isPossible = CanStand(track, ground);
    if (isPossible) lastPossible = ground;
    Show(PoseOn(track, ground), false);
}
