/*
 * Blends two snapshots into a third for a moment between them. Numbers are interpolated, with
 * helpers for bodies and wheels, while flags and controls are taken whole from the nearer
 * snapshot.
 */
#include "game/simulation/PlayerSnapshot.h"

#include "engine/math/Scalar.h"

using Engine::Lerp;
using Engine::LerpAngle;

namespace {

void Blend(PlayerSnapshot::Body& body, const PlayerSnapshot::Body& from, const PlayerSnapshot::Body& to,
           float t) {
    body.position = Lerp(from.position, to.position, t);
    body.velocity = Lerp(from.velocity, to.velocity, t);
    // Angles wrap round, so they have their own blend: 350 and 10 degrees lie 20 apart, but their
    // plain mean would be 180.
    body.angle = LerpAngle(from.angle, to.angle, t);
    body.angularVelocity = Lerp(from.angularVelocity, to.angularVelocity, t);
}

void Blend(PlayerSnapshot::Bike::Wheel& wheel, const PlayerSnapshot::Bike::Wheel& from,
           const PlayerSnapshot::Bike::Wheel& to, float t) {
    wheel.position = Lerp(from.position, to.position, t);
    wheel.velocity = Lerp(from.velocity, to.velocity, t);
    wheel.angularVelocity = Lerp(from.angularVelocity, to.angularVelocity, t);
    wheel.contactAngle = LerpAngle(from.contactAngle, to.contactAngle, t);
}

}  // namespace

void PlayerSnapshot::Interpolate(const PlayerSnapshot& from, const PlayerSnapshot& to, float t) {
    // Has to come before the choice below, so that flags and numbers both follow the changed t.
    if (from.dontInterpolate) t = 0;

    // At exactly 0.5 `to` counts as the nearer one.
    const PlayerSnapshot& nearer = t < 0.5f ? from : to;
    hasCrossedFinishLine = nearer.hasCrossedFinishLine;
    isStuckInStartGate = nearer.isStuckInStartGate;
    isCrashing = nearer.isCrashing;
    dontInterpolate = nearer.dontInterpolate;
    hasFrontWheelContact = nearer.hasFrontWheelContact;
    hasRearWheelContact = nearer.hasRearWheelContact;
    input = nearer.input;

    timestamp = Lerp(from.timestamp, to.timestamp, t);
    Blend(bike.frame, from.bike.frame, to.bike.frame, t);
    Blend(bike.rearWheel, from.bike.rearWheel, to.bike.rearWheel, t);
    Blend(bike.frontWheel, from.bike.frontWheel, to.bike.frontWheel, t);
    Blend(rider, from.rider, to.rider, t);
    // Rounding keeps the lap whole: from -1 to 0, a t of 0.25 gives -0.75 and thus -1.
    lap = Engine::RoundToInt(Lerp<float>(from.lap, to.lap, t));
    centerOfMass = Lerp(from.centerOfMass, to.centerOfMass, t);
}
