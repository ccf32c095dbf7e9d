/*
 * Draws a bike on the editor's board, either standing on the track or as it was at a moment of a
 * recorded run. PoseOn and PoseIn each give a place and an angle in degrees, which Show turns into
 * the position, size and rotation of the picture. RideTowards moves the time of the run until the
 * bike is near a wanted x. Show glides for a moment when the bike changes between track and run.
 */
#include "game/editor/BoardBike.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/simulation/PhysicsScale.h"

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>

using namespace Engine;
using LevelEditor::Editor;

namespace {

float AngleOf(const Vector2& way) {
    return glm::degrees(std::atan2(way.y, way.x));
}

float MiddleOf(const PlayerSnapshot::Bike& bike) {
    return (bike.rearWheel.position.x + bike.frontWheel.position.x) / 2;
}

}  // namespace

float BoardBike::frameTime() {
    return static_cast<float>(Application::Current().clock.unscaledFrameTime);
}

float BoardBike::movementSpeed() const {
    return 2 * editor().camera.visibleArea().width;
}

BoardBike::Pose BoardBike::PoseOn(const TrackData& track, float x) {
    constexpr float axleDistance = 1.45f, clearance = 0.35f;  // metres
    const float rear = track.GetElevation(x - axleDistance / 2);
    const float front = track.GetElevation(x + axleDistance / 2);
    // The bike stands at the mean height of the ground under its axles, but a bump between them
    // lifts it. With both wheels at 0 and a bump of 1 metre the height is 0.65.
    const float height = std::max((rear + front) / 2, track.GetElevation(x) - clearance);
    return {{x, height}, AngleOf({axleDistance, front - rear})};
}

BoardBike::Pose BoardBike::PoseIn(Replay& run, float time) {
    const PlayerSnapshot::Bike& bike = run.Play(time).bike;
    const Vector2 way = bike.frontWheel.position - bike.rearWheel.position;
    // The way turned a quarter to the left, so it points from the wheels to the rider even when
    // the bike is upside down.
    const Vector2 up = Normalize(Vector2(-way.y, way.x));
    // From the middle between the axles, one wheel radius down brings the place to where the
    // wheels touch the ground, to match PoseOn.
    return {bike.rearWheel.position + way / 2.0f - up * PhysicsScale::frontWheelRadius(), AngleOf(way)};
}

bool BoardBike::PassesBy(const Replay& run, float x) {
    return x >= run.startPosition().x && x <= run.endPosition().x;
}

float BoardBike::RideTowards(Replay& run, float time, float x) {
    constexpr float near = 0.1f, slowest = 0.5f;  // metres, and seconds of the run in a second
    const float gap = x - MiddleOf(run.Play(time).bike);
    if (std::abs(gap) <= near) return time;
    // The pace follows the distance but never falls below the slowest: 4 metres away, a frame of
    // 0.02 seconds moves the run by 0.08 seconds, and 0.2 metres away by 0.01.
    float step = std::copysign(std::max(std::abs(gap), slowest), gap) * frameTime();
    // The step is too long if it ends beyond x by more than the tolerance. It is then halved, or
    // the bike would swing to and fro around x.
    const auto isTooFar = [&] {
        const float left = x - MiddleOf(run.Play(time + step).bike);
        return std::abs(left) > near && left * gap < 0;
    };
    while (std::abs(step) > 0.0001f && isTooFar()) step /= 2;
    return std::clamp(time + step, 0.0f, run.recordingLength());
}

void BoardBike::Show(const Pose& pose, bool isInRun) {
    constexpr float longestGlide = 0.1f;   // seconds
    constexpr float pictureWidth = 2.55f;  // metres
    // Only a change between track and run starts a glide, and it starts from what is shown now,
    // even in the middle of another glide.
    if (std::exchange(isFollowing, isInRun) != isInRun) {
        glideStart = shown;
        glideTime = 0;
    }
    // Each call adds one frame, so the glide keeps its length only with one call per frame.
    glideTime += frameTime();
    const float share = glideTime / longestGlide;
    shown = {Lerp(glideStart.place, pose.place, share), pose.angle};
    if (share < 1) shown.angle = LerpAngle(glideStart.angle, pose.angle, share);

    const auto& camera = editor().camera;
    auto& rectangle = *picture->object().Find<Rectangle>();
    // The size follows the zoom, so the picture stays 2.55 metres wide on the track.
    rectangle.SetSize(Vector2(pictureWidth * camera.unitsPerMetre()));
    rectangle.SetPosition(camera.TransformWorldPointToHUD(shown.place));
    picture->object().transform.SetLocalRotation(AngleAxis(shown.angle, {0, 0, 1}));
}
