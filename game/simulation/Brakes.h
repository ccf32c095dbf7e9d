#pragma once

class Bike;
struct BikePhysicsSettings;

/// The brakes of both wheels.
class Brakes {
public:
    explicit Brakes(Bike& bike) : bike(&bike) {}

    void SetPhysicsSettings(const BikePhysicsSettings& settings);
    void Tick(double tpf);
    void Reset() { isBraking = false; }

    bool isBraking = false;
    bool isThrottling = false;  ///< the rear brake is off while the engine drives
    bool brakeSoftly = true;    ///< brakes the front wheel less while the nose points down

private:
    Bike* bike;
    double rearBrakeAmount = 0;
    double frontBrakeAmount = 0;
    double frontBrakeMinAmount = 0;
};
