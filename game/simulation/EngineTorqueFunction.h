#pragma once

struct BikePhysicsSettings;

namespace VerletPhysics {
class ParticleWheel;
}

/// The engine: drives the rear wheel with a torque that rises to a peak and falls again with the wheel's
/// speed.
class EngineTorqueFunction {
public:
    explicit EngineTorqueFunction(VerletPhysics::ParticleWheel& rearWheel) : wheel(&rearWheel) {}

    void SetPhysicsSettings(const BikePhysicsSettings& settings);
    /// The torque at a speed of the wheel in radians per second.
    double GetTorque(double angularVelocity) const;
    void Tick(double tpf);
    void Reset() { throttling = false; }

    bool throttling = false;
    bool zeroThrottleOverride = false;  ///< one step without torque
    double torqueMultiplier = 1;

private:
    VerletPhysics::ParticleWheel* wheel;
    double peakVelocity = 0, maxVelocity = 0;
    double minTorque = 0, peakTorque = 0, maxVelTorque = 0;
    double ascendSlope = 0, descendSlope = 0;
};
