/*
 * Poses a bike on display from the steering, suspension and wheel speeds in its fields. The first
 * frame remembers where the parts stand at rest, and each later position is worked out from there,
 * not from the last frame, so errors do not add up.
 */
#include "game/graphics/BikeControls.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(BikeControls)

namespace {

constexpr float widestSteering = 35, highestSwing = -20;  // degrees
constexpr float forkTravel = 0.22f;                       // metres
// Its length is 1, so that forkTravel times this axis is still in metres.
constexpr Vector3 forkAxis(-0.455f, 0.8905f, 0);          // upwards

}  // namespace

void BikeControls::OnFirstFrame() {
    const auto find = [this](const char* name) {
        SceneObject& part = *object().FindChild(name);
        return Joint{part, part.transform.localPosition()};
    };
    fork = find("fork");
    forkLower = find("fork_lower");
    frontWheel = find("wheel_front");
    swingarm = find("swingarm");
    rearWheel = find("wheel_rear");
}

void BikeControls::OnFrame() {
    const auto time = static_cast<float>(Application::Current().clock.frameTime);
    // Forwards is a negative turn: 720 degrees per second over 0.02 seconds takes off 14.4. The
    // remainder keeps the angle small, so that a float stays exact enough however long the wheel
    // turns.
    frontAngle = std::fmod(frontAngle - angularVelocityFrontWheel * time, 360.0f);
    rearAngle = std::fmod(rearAngle - angularVelocityRearWheel * time, 360.0f);
    const Quaternion steered = AngleAxis(widestSteering * std::clamp(steering, -1.0f, 1.0f), forkAxis);
    const Quaternion swung = AngleAxis(highestSwing * std::clamp(rearSuspension, 0.0f, 1.0f), {0, 0, 1});
    // Half pressed, the lower fork and the wheel move up the axis by 0.11 metres.
    const Vector3 pressed = forkAxis * (forkTravel * std::clamp(frontSuspension, 0.0f, 1.0f));

    const auto turn = [](const Joint& joint, const Joint& around, const Quaternion& rotation,
                         const Vector3& shift, float angle) {
        // The part is taken relative to the joint that it hangs on, shifted, turned and put back.
        // A joint that turns around itself stays in its place.
        joint.part->transform.SetLocalPosition(around.place +
                                               rotation * (joint.place + shift - around.place));
        // The wheel's spin comes first, around its own axle, and then the steering or swing tilts
        // that axle.
        joint.part->transform.SetLocalRotation(rotation * AngleAxis(angle, {0, 0, 1}));
    };
    turn(fork, fork, steered, Vector3(0), 0);
    turn(forkLower, fork, steered, pressed, 0);
    turn(frontWheel, fork, steered, pressed, frontAngle);
    turn(swingarm, swingarm, swung, Vector3(0), 0);
    turn(rearWheel, swingarm, swung, Vector3(0), rearAngle);
}
