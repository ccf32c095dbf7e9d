/*
 * Shows a bike at the middle of the view each frame, either as a ride had it there or on the
 * ground. The bike without a first one turns the camera's x into a moment of its ride; the others
 * show their own rides at that same moment, read from its time. While a ride gives the pose, the
 * vertical speed is measured along with it, so that Fall can go on from there once the ride no
 * longer covers the place.
 */
#include "game/editor/EditorReferenceBike.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(EditorReferenceBike)

void EditorReferenceBike::OnCreate() {
    rideColour = picture->colour;
}

void EditorReferenceBike::OnLateFrame() {
    constexpr float deepest = 0.25f;                    // metres below a track that was raised since the ride
    constexpr float beforeStart = 1, beforeEnd = 1.5f;  // metres that the first one keeps to
    const TrackData& track = editor().intermediateTrackData();
    const auto shownRide = editor().overlay->replayList->GetReplay(static_cast<size_t>(ride));
    // Without a ride the first bike stays as a dust-coloured measure of size, while the others
    // disappear.
    picture->SetEnabled(!first || shownRide);
    picture->colour = shownRide ? rideColour : Style::ColourOf("dust");
    if (first && !shownRide) return;

    const float end = track.lapOffset + track.lapLength() * static_cast<float>(track.laps);
    const float x = std::clamp(editor().camera.position.x, track.left() - beforeStart, end - beforeEnd);
    if (!first && !(shownRide && PassesBy(shownRide->replay, x))) {
        // The others still read this time while the first one falls: past the end of its ride they
        // get its full length, elsewhere 0.
        time = shownRide && x > shownRide->replay.endPosition().x ? shownRide->replay.recordingLength() : 0;
        return Fall(track, x);
    }
    Replay& run = shownRide->replay;
    // A shorter ride waits at its end: with the first bike at 55 s, one of 40 s stays at 40.
    time = first ? std::min(first->time, run.recordingLength()) : RideTowards(run, time, x);
    Pose pose = PoseIn(run, time);
    pose.place.y = std::max(pose.place.y, track.GetElevation(pose.place.x) - deepest);
    // Needs the pose of the frame before, so it comes ahead of Show. A frame without duration
    // would divide by zero.
    speedY = frameTime() > 0 ? (pose.place.y - shown.place.y) / frameTime() : 0;
    Show(pose, true);
}

void EditorReferenceBike::Fall(const TrackData& track, float x) {
    constexpr float gravity = 60, fastest = 60,
                    bounce = 4;       // m/s², m/s, and 1/s for each metre in the ground
    constexpr float turnSpeed = 360;  // degrees a second
    // A fall begins at the pose last shown; after that it carries its own pose on from frame to
    // frame.
    if (isFollowing) falling = shown;
    const float passed = frameTime();
    falling.place.x = MoveTowards(falling.place.x, x, movementSpeed() * passed);
    falling.place.y += speedY * passed;
    const Pose ground = PoseOn(track, falling.place.x);
    const float height = falling.place.y - ground.place.y;
    // It turns more slowly near the ground: 2.5 m up at 180 degrees a second, from 5 m up at the
    // full 360. In the ground it turns at full speed to match the slope.
    const float turn = turnSpeed * passed * (height < 0 ? 1 : std::min(height / 5, 1.0f));
    const float wanted = height < 0 ? ground.angle : 0;
    falling.angle += std::clamp(DeltaAngle(falling.angle, wanted), -turn, turn);
    if (height >= 0) speedY -= gravity * passed;
    // Depth pushes it back up: 0.5 m in the ground adds 2 m/s. This uses the height from before
    // the next line lifts the bike to the surface.
    speedY = std::clamp(speedY + bounce * std::max(-height, 0.0f), -fastest, fastest);
    falling.place.y = std::max(falling.place.y, ground.place.y);
    Show(falling, false);
}
