/*
 * Sets the rear wheel's throttle on each tick from a curve of two straight lines.
 * SetPhysicsSettings must come first, as the torque is 0 until then.
 */
#include "game/simulation/EngineTorqueFunction.h"

#include "game/physics/ParticleWheel.h"
#include "game/simulation/BikePhysicsSettings.h"

#include <cassert>

void EngineTorqueFunction::SetPhysicsSettings(const BikePhysicsSettings& settings) {
    minTorque = settings.engineMinTorque;
    peakTorque = settings.enginePeakTorque;
    maxVelTorque = settings.engineMaxVelocityTorque;
    peakVelocity = settings.enginePeakVelocity;
    maxVelocity = settings.engineMaxVelocity;
    assert(0 < peakVelocity && peakVelocity < maxVelocity);
    // With torques of 10 at rest, 50 at a peak speed of 20 and 30 at 40, the slopes are 2 and -1,
    // and a speed of 30 gives 40.
    ascendSlope = (peakTorque - minTorque) / peakVelocity;
    descendSlope = (maxVelTorque - peakTorque) / (maxVelocity - peakVelocity);
}

double EngineTorqueFunction::GetTorque(double angularVelocity) const {
    double torque = maxVelTorque;
    if (angularVelocity <= peakVelocity)
        torque = angularVelocity >= 0 ? minTorque + ascendSlope * angularVelocity : minTorque;
    else if (angularVelocity <= maxVelocity)
        torque = peakTorque + (angularVelocity - peakVelocity) * descendSlope;
    return torque * torqueMultiplier;
}

void EngineTorqueFunction::Tick(double) {
    // The wheel turns clockwise, which is negative, when the bike rides forwards.
    const bool drives = throttling && !zeroThrottleOverride;
    wheel->SetThrottleAmount(drives ? -GetTorque(-wheel->angularVelocity) : 0);
    // Cleared after a tick without drive, so a set override costs one step.
    if (!drives) zeroThrottleOverride = false;
}
