/*
 * Holds a racer's controls and particle places and reports both as a snapshot. HandleInput stores
 * the controls and MakeSnapshot reads them later, so a crash blocks them from the next HandleInput
 * on.
 */
#include "game/simulation/PlayerPhysicsVesk.h"

#include "engine/math/Portable.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerSnapshot.h"

#include <glm/trigonometric.hpp>

using Engine::Vector2;

void PlayerPhysicsVesk::HandleInput(const PhysicsInput& input) {
    isThrottling = input.throttle && !hasCrashed;
    isBraking = input.brake && !hasCrashed;
    // Equal leans to both sides cancel out.
    lean = Vector2(hasCrashed ? 0 : input.leanRight - input.leanLeft, 0);
}

// Leaves the lean and the particles as they are; the next HandleInput sets the lean anew.
void PlayerPhysicsVesk::Respawn() {
    isThrottling = isBraking = hasCrashed = false;
}

Vector2 PlayerPhysicsVesk::GetPosition(PhysicsPart part) const {
    return particles[static_cast<size_t>(part)] * PhysicsScale::verlet2Meters;
}

void PlayerPhysicsVesk::MakeSnapshot(float xOffset, PlayerSnapshot& snapshot) const {
    const auto place = [&](PhysicsPart part) { return GetPosition(part) - Vector2(xOffset, 0); };
    // The frame's angle is the direction from the rear damper to the fork. The offset is in both
    // places and cancels out.
    const Vector2 forwards = place(PhysicsPart::Fork) - place(PhysicsPart::RearDamperAttachment);
    snapshot.dontInterpolate = false;
    snapshot.input = {isThrottling, isBraking, lean.x<0, lean.x> 0};
    // Fields not set here, such as velocities and wheel contacts, keep what the caller's snapshot
    // held.
    snapshot.centerOfMass = place(PhysicsPart::RiderCenterOfMass);
    snapshot.bike.frame.position = place(PhysicsPart::BikeCenterOfMass);
    snapshot.bike.frame.angle = glm::degrees(Engine::Atan2(forwards.y, forwards.x));
    snapshot.bike.rearWheel.position = place(PhysicsPart::RearWheelCenter);
    snapshot.bike.frontWheel.position = place(PhysicsPart::FrontWheelCenter);
    snapshot.rider.position = place(PhysicsPart::Shoulder);
}
