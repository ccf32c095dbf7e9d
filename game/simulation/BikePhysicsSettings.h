#pragma once

#include "engine/data/Describe.h"

/// How a bike rides: 42 values in physics units. A new record holds a middling bike.
struct BikePhysicsSettings {
    // The engine's torque over the speed of the rear wheel (radians per second).
    double engineMinTorque = 270;  ///< standing still
    double enginePeakTorque = 350;
    double engineMaxVelocityTorque = 46;  ///< at the highest speed and above
    double enginePeakVelocity = 71;
    double engineMaxVelocity = 80;
    double leaningBackFactor = 0.89;  ///< of the torque while the rider leans back or forward
    double leaningForwardFactor = 0.96;

    // The rider: he stands up between these speeds, and leans against the bike this strongly.
    double standUpMinSpeed = 8;
    double standUpMaxSpeed = 46;
    double tiltStrength = 1.0 / 15;
    double maxTiltForce = 35.0 / 6;
    double airborneTiltStrength = 1.0 / 15;
    double airborneMaxTiltForce = 35.0 / 6;

    double airDragCoefficient = 0;
    double frontBrakeAmount = 20000;
    double frontBrakeMinAmount = 20000;  ///< with the nose down, so that the bike does not tip over
    double rearBrakeAmount = 40000;

    // Wheels
    double stickToGroundForce = 0;
    double rearWheelFriction = 40;
    double rearWheelFrictionAtMaxVelocity = 10;
    double frontWheelFriction = 1;
    double rearWheelStiffness = 0.8;
    double frontWheelStiffness = 0.8;
    double frontWheelAngularDamp = 0.9998;
    double frontWheelReactiveTorque = 0.2;
    double frontWheelRadius = 0.822375;
    double noseWheelieRollingResistanceFactor = 1;

    // Suspension
    double rearShockLength = 1.806239186818844;
    double rearDamping = 54;
    double rearStiffness = 2.5;
    double frontForkLength = 0.8559678732288967;
    double holeShotLength = 0.5;
    double frontDamping = 46;
    double frontStiffness = 2.75;
    double rearBottomDamping = 40.25;
    double rearBottomStiffness = 17.25;
    double rearBottomRestLength = 0.6;
    double frontBottomDamping = 132.25;
    double frontBottomStiffness = 1753;
    double frontBottomRestLength = 0.3;

    // The rider's seat
    double assDamping = 32;
    double assWeight = 10;

    /// A blend of two records: the first at 0, the second at 1; other factors go on beyond them.
    static BikePhysicsSettings LerpPhysicsSettings(const BikePhysicsSettings& settings0,
                                                   const BikePhysicsSettings& settings1, double interpolator);

    ENGINE_DESCRIBE(BikePhysicsSettings, (), engineMinTorque, enginePeakTorque, engineMaxVelocityTorque,
                    enginePeakVelocity, engineMaxVelocity, leaningBackFactor, leaningForwardFactor,
                    standUpMinSpeed, standUpMaxSpeed, tiltStrength, maxTiltForce, airborneTiltStrength,
                    airborneMaxTiltForce, airDragCoefficient, frontBrakeAmount, frontBrakeMinAmount,
                    rearBrakeAmount, stickToGroundForce, rearWheelFriction, rearWheelFrictionAtMaxVelocity,
                    frontWheelFriction, rearWheelStiffness, frontWheelStiffness, frontWheelAngularDamp,
                    frontWheelReactiveTorque, frontWheelRadius, noseWheelieRollingResistanceFactor,
                    rearShockLength, rearDamping, rearStiffness, frontForkLength, holeShotLength,
                    frontDamping, frontStiffness, rearBottomDamping, rearBottomStiffness,
                    rearBottomRestLength, frontBottomDamping, frontBottomStiffness, frontBottomRestLength,
                    assDamping, assWeight)
};
