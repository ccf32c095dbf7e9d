/*
 * Sets the brakes of both wheels anew on each tick from the flags, so a brake that is no longer
 * wanted goes back to 0.
 */
#include "game/simulation/Brakes.h"

#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikePhysicsSettings.h"

#include <algorithm>

void Brakes::SetPhysicsSettings(const BikePhysicsSettings& settings) {
    rearBrakeAmount = settings.rearBrakeAmount;
    frontBrakeAmount = settings.frontBrakeAmount;
    frontBrakeMinAmount = settings.frontBrakeMinAmount;
}

void Brakes::Tick(double tpf) {
    constexpr double maxAirborneBrakingAmount = 5000;
    double rearAmount = isBraking && !isThrottling ? rearBrakeAmount : 0;
    if (bike->isAirborne) rearAmount = std::min(rearAmount, maxAirborneBrakingAmount);
    bike->rearWheel->SetBrake(rearAmount);

    double frontAmount = 0;
    if (isBraking && bike->frontWheelInAirForTime < 3 * tpf) {
        const double rise = bike->frontWheel->position().y - bike->rearWheel->position().y;
        const bool isSoft = rise < 0 && brakeSoftly && bike->frontWheel->velocity.x >= 0;
        // With the front wheel 0.4 lower, a minimum of 100 and a full amount of 300, the share is
        // 0.6 and the brake 220. From 1 lower on, the minimum remains.
        const double share = isSoft ? std::clamp(1 + rise, 0.0, 1.0) : 1;
        frontAmount = frontBrakeMinAmount + share * (frontBrakeAmount - frontBrakeMinAmount);
    }
    bike->frontWheel->SetBrake(frontAmount);
}
