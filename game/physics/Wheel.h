#pragma once

#include "game/physics/PhysicsObject.h"

namespace VerletPhysics {

class ConstraintStick;

/// A rigid wheel: one particle, and an angle that turns on its own. It is driven and braked against its drive
/// stick, a stick of what carries the wheel, which feels the reaction. Torque and brake are given anew before
/// every step.
class Wheel : public PhysicsObject {
public:
    explicit Wheel(std::string wheelName) : PhysicsObject(std::move(wheelName)) {}

    void Init(const Vector2d& position, double wheelWeight, double wheelRadius, double inertiaFactor);
    void SetWeight(double wheelWeight, double inertiaFactor);
    void SetTorque(double amount);
    void SetBrake(double amount);
    /// Stops the wheel's turning.
    void Reset();

    const Vector2d& position() const { return center->position; }
    double weight() const override { return center->weight; }
    Vector2d centerOfMass() override { return center->position; }

    void ApplyForces() override;
    void Integrate(double dt) override;
    void UpdateTransform() override;
    void AfterPhysicsStep(double dt) override;

    Particle* center = nullptr;
    double radius = 0;
    double inertia = 0;
    double angle = 0;                   ///< radians, counter-clockwise, within a whole turn of 0
    double oldAngle = 0;                ///< one substep earlier
    double oldAngleLowFrequency = 0;    ///< before the last step, kept for those who smooth what they show
    double angDamp = 0.9998;            ///< share of its spin that it keeps in a substep
    double reactiveTorqueFactor = 0.2;  ///< share of the torque that pushes back on the drive stick
    ConstraintStick* driveStick = nullptr;
    bool permaBrake = false;    ///< the brake stays as it is after the step
    bool isThrottling = false;  ///< torque or brake given for the coming step
    bool isBraking = false;

private:
    void ApplyBrake();
    void ApplyTorque();

    double torque = 0;
    double brake = 0;
    double previousFrameAngle = 0;   ///< after the last step
    double fullStoppingForTime = 0;  ///< seconds that it has been held nearly still by the brake
    double prevBrakeTorque = 0;
};

}  // namespace VerletPhysics
