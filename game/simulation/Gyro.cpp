/*
 * Steers the pitch of the bike with two equal and opposite forces, one at the rear damper
 * attachment and one at the fork, which turn it without pushing it along. Each Tick moves the
 * target by the current lean, measures the bike and sends the difference through a controller.
 * ApplyLean runs before the measurement, so it works with the pitch and the change of the step
 * before. Reset takes the target from the present pitch, so the bike must be in place by then.
 */
#include "game/simulation/Gyro.h"

#include "engine/math/Portable.h"
#include "game/physics/Force.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/BikePhysicsSettings.h"
#include "game/simulation/BikeRider.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

using VerletPhysics::Force;
using VerletPhysics::Vector2d;

namespace {

constexpr double pi = std::numbers::pi;

// Brings the difference of two angles back by a whole turn when it is clearly the long way round.
double Wrap(double difference) {
    // A pitch that goes from 3.1 to -3.1 differs by -6.2, which becomes a turn of about 0.08.
    // Differences between pi and 1.2 pi keep their sign, so the forces do not flip around the half
    // turn.
    constexpr double limit = 1.2 * pi;
    if (difference < -limit) return difference + 2 * pi;
    return difference > limit ? difference - 2 * pi : difference;
}

}  // namespace

Gyro::Gyro(Bike& bike, const EngineTorqueFunction& engine, const Brakes& brakes)
    : bike(&bike), engine(&engine), brakes(&brakes) {
    rearForce = &bike.frame->AddForce<Force>(*bike.frame->rearDamperAttachment);
    frontForce = &bike.frame->AddForce<Force>(*bike.frame->fork);
}

void Gyro::SetPhysicsSettings(const BikePhysicsSettings& settings) {
    tiltStrength = settings.tiltStrength;
    airborneTiltStrength = settings.airborneTiltStrength;
    maxTiltForce = settings.maxTiltForce;
    airborneMaxTiltForce = settings.airborneMaxTiltForce;
    standUpMinSpeed = settings.standUpMinSpeed;
    standUpMaxSpeed = settings.standUpMaxSpeed;
}

double Gyro::MaxTiltForce() const {
    return bike->isAirborne ? airborneMaxTiltForce : maxTiltForce;
}
double Gyro::TiltStrength() const {
    return bike->isAirborne ? airborneTiltStrength : tiltStrength;
}

Vector2d Gyro::UpDirection() const {
    const Vector2d backwards = bike->rearWheel->position() - bike->frontWheel->position();
    return backwards.normalized().perpendicular();
}

double Gyro::PitchOf(const Vector2d& up) {
    // Rounding can bring up.y slightly beyond 1, where the arc cosine has no value.
    const double tilt = Engine::Acos(std::clamp(up.y, -1.0, 1.0));
    return up.x < 0 ? -tilt : tilt;
}

void Gyro::Reset() {
    UpdateBikeAngle();
    // Measured first, so that the jump to a new place does not count as a turn.
    angle = prevBikeAngle = bikeAngle;
    prevDiff = 0;
    diffs.fill(0);
    currentStep = 0;
    isReversing = false;
    rearForce->SetMagnitude(0);
    frontForce->SetMagnitude(0);
    leaning = Leaning::None;
}

void Gyro::Tick(double tpf) {
    const Vector2d up = UpDirection();
    if (bike->isCrashing) return;
    ApplyLean();
    angle -= 2 * pi * std::trunc(angle / (2 * pi));
    if (angle > pi)
        angle -= 2 * pi;
    else if (angle < -pi)
        angle += 2 * pi;

    bikeAngle = PitchOf(up);
    bikeAngleChange = Wrap(bikeAngle - prevBikeAngle);
    if (bike->isAirborne) angle += bikeAngleChange;  // in the air the target turns with the bike
    const double difference = Wrap(angle - bikeAngle);
    prevBikeAngle = bikeAngle;
    // The target drifts back to the bike's pitch: with steps of 1/60 s it loses a thirtieth of the
    // difference in each.
    angle -= 2 * difference * tpf;

    // A controller of the difference, its change and its sum over the last half second.
    diffs[currentStep] = difference * tpf;
    currentStep = (currentStep + 1) % diffs.size();
    const double sum = std::accumulate(diffs.begin(), diffs.end(), 0.0);
    const double limit = MaxTiltForce();
    // With even steps the last term is the mean of the 30 stored differences. A steady difference
    // of 0.1 thus gives 0 + 0.1 + 0.1 = 0.2 before the limit.
    const double output =
        std::clamp((difference - prevDiff) / tpf + difference + sum / (30 * tpf), -limit, limit);
    prevDiff = difference;
    LeanRider(difference);

    // Positive pushes the nose down.
    const double force = output * (isReversing && bike->isAirborne ? 100 : 60);
    rearForce->SetDirection(force > 0 ? up : -up);
    frontForce->SetDirection(force > 0 ? -up : up);
    rearForce->SetMagnitude(std::abs(force));
    frontForce->SetMagnitude(std::abs(force));
}

void Gyro::ApplyLean() {
    const double strength = leaning == Leaning::Right  ? TiltStrength()
                            : leaning == Leaning::Left ? -TiltStrength()
                                                       : 0;
    const double difference = Wrap(angle - bikeAngle);
    // Leaning first takes back what leaning the other way has built up.
    if ((strength > 0 && difference < 0) || (strength < 0 && difference > 0)) angle = bikeAngle;
    angle += 0.5 * strength;

    constexpr double fast = 3 * pi / 180;  // of turning in a step
    // A fast turn that the lean does not oppose draws the target back towards the bike.
    if (bike->isAirborne) {
        if (strength <= 0 && bikeAngleChange < -fast)
            angle += -0.7 * difference * (fast - bikeAngleChange);
        else if (strength >= 0 && bikeAngleChange > fast)
            angle += 0.7 * difference * (fast - bikeAngleChange);
    }
    isReversing = (strength > 0 && bikeAngleChange < 0) || (strength < 0 && bikeAngleChange > 0);
    // Turning against the lean by pi / 120 in a step, which is 1.5 degrees, adds the whole
    // strength once more.
    if (isReversing) angle += strength * std::abs(bikeAngleChange) * 120 / pi;
}

// He sits when he brakes or coasts, and stands up the faster he drives.
void Gyro::LeanRider(double difference) {
    // With stand up speeds of 5 and 15, driving at 10 gives 0.5 * 0.5 - 0.5 = -0.25.
    double standing = 0;
    if (brakes->isBraking)
        standing = -0.5;
    else if (engine->throttling && standUpMaxSpeed > 0)
        standing =
            std::clamp((bike->rearWheel->velocity.x - standUpMinSpeed) / (standUpMaxSpeed - standUpMinSpeed),
                       0.0, 1.0) *
                0.5 -
            0.5;
    // A difference of 36 degrees gives 0.5, the end of the range that Lean takes.
    bike->rider->Lean(difference * 0.7957747154594768, standing);
}
