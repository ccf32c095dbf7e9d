#pragma once

#include "game/physics/Vector2d.h"

#include <array>

#include <boost/describe/enum.hpp>

class Bike;
class Brakes;
class EngineTorqueFunction;
struct BikePhysicsSettings;

namespace VerletPhysics {
class Force;
}

/// The lean controller: keeps a pitch that the player moves by leaning, pushes the bike towards it with a
/// pair of forces, and lets the rider lean along. Pitch is in radians: 0 is level, negative with the nose up.
class Gyro {
public:
    enum class Leaning { None, Right, Left };
    BOOST_DESCRIBE_NESTED_ENUM(Leaning, None, Right, Left)

    Gyro(Bike& bike, const EngineTorqueFunction& engine, const Brakes& brakes);

    void SetPhysicsSettings(const BikePhysicsSettings& settings);
    void SetLeaning(Leaning newLeaning) { leaning = newLeaning; }
    void Tick(double tpf);
    void Reset();
    void UpdateBikeAngle() { bikeAngle = PitchOf(UpDirection()); }
    void ResetLeanAngle() { angle = bikeAngle; }

    double angle = 0;      ///< the pitch to reach
    double bikeAngle = 0;  ///< the pitch of the bike
    Leaning leaning = Leaning::None;

private:
    VerletPhysics::Vector2d UpDirection() const;
    static double PitchOf(const VerletPhysics::Vector2d& up);
    void ApplyLean();
    void LeanRider(double difference);
    double MaxTiltForce() const;
    double TiltStrength() const;

    Bike* bike;
    const EngineTorqueFunction* engine;
    const Brakes* brakes;
    VerletPhysics::Force* rearForce;
    VerletPhysics::Force* frontForce;

    double tiltStrength = 0, airborneTiltStrength = 0;
    double maxTiltForce = 0, airborneMaxTiltForce = 0;
    double standUpMinSpeed = 0, standUpMaxSpeed = 0;

    double prevBikeAngle = 0;
    double bikeAngleChange = 0;
    double prevDiff = 0;
    std::array<double, 30> diffs{};  ///< the last differences times their steps, as a ring
    size_t currentStep = 0;
    bool isReversing = false;  ///< leaning against the way the bike turns
};
