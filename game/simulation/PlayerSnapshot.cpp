#include "game/simulation/PlayerSnapshot.h"

#include "engine/math/Scalar.h"

using Engine::Lerp;
using Engine::LerpAngle;

namespace {

void Blend(PlayerSnapshot::Body& body, const PlayerSnapshot::Body& from, const PlayerSnapshot::Body& to,
           float t) {
    body.position = Lerp(from.position, to.position, t);
    body.velocity = Lerp(from.velocity, to.velocity, t);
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
    if (from.dontInterpolate) t = 0;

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
    lap = Engine::RoundToInt(Lerp<float>(from.lap, to.lap, t));
    centerOfMass = Lerp(from.centerOfMass, to.centerOfMass, t);
}

// The record of a frame. Its layout is the one of all stored replays.

void PlayerSnapshot::Serialize(ObjectSerializer::Writer& writer) const {
    writer.Write(hasCrossedFinishLine, isStuckInStartGate, isCrashing, dontInterpolate, hasFrontWheelContact,
                 hasRearWheelContact);
    writer.Write(timestamp);
    if (!hasCrossedFinishLine) writer.Write(lap);
    if (isStuckInStartGate) writer.Write(startGateAngle, 0, 90, 1);
    writer.Write(centerOfMass);
    writer.Write(bike);
    writer.Write(rider);
    writer.Write(input);
}

void PlayerSnapshot::Deserialize(ObjectSerializer::Reader& reader) {
    reader.Read(hasCrossedFinishLine, isStuckInStartGate, isCrashing, dontInterpolate, hasFrontWheelContact,
                hasRearWheelContact);
    reader.Read(timestamp);
    if (!hasCrossedFinishLine) reader.Read(lap);
    if (isStuckInStartGate) reader.Read(startGateAngle, 0, 90, 1);
    reader.Read(centerOfMass);
    reader.Read(bike);
    reader.Read(rider);
    reader.Read(input);
}

void PlayerSnapshot::Bike::Serialize(ObjectSerializer::Writer& writer) const {
    writer.Write(frame);
    writer.Write(rearWheel);
    writer.Write(frontWheel);
}

void PlayerSnapshot::Bike::Deserialize(ObjectSerializer::Reader& reader) {
    reader.Read(frame);
    reader.Read(rearWheel);
    reader.Read(frontWheel);
}

void PlayerSnapshot::Bike::Wheel::Serialize(ObjectSerializer::Writer& writer) const {
    writer.Write(position);
    writer.Write(velocity);
    writer.Write(angularVelocity);
    writer.Write(contactAngle);
}

void PlayerSnapshot::Bike::Wheel::Deserialize(ObjectSerializer::Reader& reader) {
    reader.Read(position);
    reader.Read(velocity);
    reader.Read(angularVelocity);
    reader.Read(contactAngle);
}

void PlayerSnapshot::Body::Serialize(ObjectSerializer::Writer& writer) const {
    writer.Write(position);
    writer.Write(velocity);
    writer.Write(angle);
    writer.Write(angularVelocity);
}

void PlayerSnapshot::Body::Deserialize(ObjectSerializer::Reader& reader) {
    reader.Read(position);
    reader.Read(velocity);
    reader.Read(angle);
    reader.Read(angularVelocity);
}

void PlayerSnapshot::Input::Serialize(ObjectSerializer::Writer& writer) const {
    writer.Write(throttle, brakes, leanLeft, leanRight);
}

void PlayerSnapshot::Input::Deserialize(ObjectSerializer::Reader& reader) {
    reader.Read(throttle, brakes, leanLeft, leanRight);
}
