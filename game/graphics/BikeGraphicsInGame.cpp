/*
 * Turns one simulation snapshot into the pose of a bike model. UpdateGraphics places the object
 * first, then the wheels, in the world; each wheel's place is read back relative to its parent,
 * and GetSuspension makes of it the share of spring travel that moves fork and swing arm. The same
 * snapshot then feeds the dust controller. Init has to come before the first update, since the
 * level gives the start line.
 */
#include "game/graphics/BikeGraphicsInGame.h"

#include "engine/core/Clock.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/foundation/QuaternionExt.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/BikeParticlesController.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"

using namespace Engine;
using QuaternionExt::RotateZ;

ENGINE_TYPE(BikeGraphicsInGame)

namespace {

// Degrees that the swing arm is turned when the rear wheel hangs down and when it is pressed up.
constexpr float lowestSwing = 10;
constexpr float highestSwing = -20;

constexpr float fastestRide = 35;  // m/s; dust follows the share of it

}  // namespace

void BikeGraphicsInGame::UpdateGraphics(const PlayerSnapshot& snapshot) {
    // Snapshot places count from the start line along x: with the line at 12, a bike at (3, 1)
    // stands at (15, 1).
    const Vector3 startLine(levelData->startLinePosition(), 0, object().transform.position().z);
    const auto inWorld = [&](const Vector2& place) { return startLine + Vector3(place, 0); };

    const PlayerSnapshot::Bike& bike = snapshot.bike;
    object().transform.SetPosition(inWorld(bike.frame.position));
    object().transform.SetRotation(RotateZ(bike.frame.angle));

    const auto showWheel = [&](SceneObject& wheel, const PlayerSnapshot::Bike::Wheel& shown) {
        wheel.transform.SetPosition(inWorld(shown.position));
        // Radians per second become the degrees of one step: 10 rad/s over 0.02 s would be about
        // 11.5. Each turn adds to the last, so normalising keeps rounding errors from piling up.
        const Quaternion spin = RotateZ(glm::degrees(shown.angularVelocity) * Clock::fixedStepFloat);
        wheel.transform.SetLocalRotation(glm::normalize(wheel.transform.localRotation() * spin));
        return wheel.transform.localPosition();
    };
    const float front =
        GetSuspension(hubLimits.frontLower, hubLimits.frontUpper, showWheel(*frontWheel, bike.frontWheel));
    const float rear =
        GetSuspension(hubLimits.rearLower, hubLimits.rearUpper, showWheel(*rearWheel, bike.rearWheel));
    frontSuspension->transform.SetLocalPosition(Lerp(hubLimits.frontLower, hubLimits.frontUpper, front));
    rearSuspension->transform.SetLocalRotation(RotateZ(Lerp(lowestSwing, highestSwing, rear)));

    if (!bikeParticlesController) return;
    BikeParticlesController& dust = *bikeParticlesController;
    dust.frontWheelHubPosition = Vector2(inWorld(bike.frontWheel.position));
    dust.rearWheelHubPosition = Vector2(inWorld(bike.rearWheel.position));
    dust.hasFrontWheelContact = snapshot.hasFrontWheelContact;
    dust.hasRearWheelContact = snapshot.hasRearWheelContact;
    dust.frontWheelContactAngle = bike.frontWheel.contactAngle;
    dust.rearWheelContactAngle = bike.rearWheel.contactAngle;
    dust.exhaustPosition = frame->transform.ToWorld(composer->exhaustEnd);
    dust.speed = snapshot.frameSpeed() / fastestRide;
    dust.isThrottling = snapshot.input.throttle;
}

float BikeGraphicsInGame::GetSuspension(const Vector3& lower, const Vector3& upper, const Vector3& wheel) {
    // Only the offset along the spring's way counts: with limits 0.2 apart in y and a wheel 0.05
    // above the lower one, 0.05 * 0.2 / 0.04 gives 0.25, however far it is sideways. The limits
    // must differ, or this divides by zero.
    const Vector3 way = upper - lower;
    return glm::dot(wheel - lower, way) / glm::dot(way, way);
}
