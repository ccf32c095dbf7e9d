/*
 * Builds a short fixed level once, then sets the camera and the rider's bones anew in each frame.
 * All movement comes from Swing, a sine of the program's clock; its different periods keep the
 * motions from repeating together soon. The poses at rest are stored in OnFirstFrame, before
 * MoveRider first needs them.
 */
#include "game/developer/scenes/Quarry.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"

#include <cmath>
#include <numbers>

using namespace Engine;

ENGINE_TYPE(Quarry)

namespace {

// From -1 to 1 and back, once in a number of seconds.
float Swing(double seconds, double offset = 0) {
    const double time = Application::Current().clock.time + offset;
    return static_cast<float>(std::sin(time / seconds * 2 * std::numbers::pi));
}

}  // namespace

void Quarry::OnFirstFrame() {
    BuildLevel();
    chest = rider->FindDescendant("chest");
    head = rider->FindDescendant("head");
    chestAtRest = chest->transform.rotation();
    headAtRest = head->transform.rotation();
}

void Quarry::BuildLevel() {
    using Kind = TrackObstacle::Kind;
    LevelData data;
    data.seed = 4;
    data.trackData = TrackGenerator::Build({{Kind::Straight, 33},
                                            {Kind::Hill, 7, 1.5f},
                                            {Kind::Straight, 6},
                                            {Kind::Hill, 8, 1.3f},
                                            {Kind::Straight, 60}},
                                           1);
    level->Build(std::move(data)).Fail(*this, [](const Failure& failure) { Log::Error(failure.message); });
}

void Quarry::OnFrame() {
    if (Keys::wentDown(Key::Escape)) Application::Current().Quit();
    PlaceCamera();
    MoveRider();
}

void Quarry::PlaceCamera() {
    // Swings between -30 and 2 degrees around the upright axis, so mostly to one side.
    const Quaternion around = AngleAxis(16 * Swing(40, -3.5) - 14, {0, 1, 0});
    // From 4.5 to 5.9 m.
    const float distance = 5.2f + 0.7f * Swing(31);
    camera->transform.SetPosition(middle + around * Vector3(0, 0.09f * distance, -distance));
    const Vector3 target = middle + Vector3(0.25f, 0.12f, 0);
    camera->transform.SetRotation(LookRotation(target - camera->transform.position()));
}

void Quarry::MoveRider() {
    // Starts from the stored rest each time, so turns do not add up over the frames.
    chest->transform.SetRotation(AngleAxis(0.6f * Swing(3.4), {0, 0, 1}) * chestAtRest);
    const float towardsCamera = 14 + 14 * Swing(11, 1) + 6 * Swing(4.7);
    // Set in the world and after the chest, so that the chest's movement does not carry over to
    // the head. The turn ranges from -6 to 34 degrees.
    head->transform.SetRotation(AngleAxis(towardsCamera, {0, 1, 0}) * AngleAxis(3 * Swing(7), {0, 0, 1}) *
                                headAtRest);
}
