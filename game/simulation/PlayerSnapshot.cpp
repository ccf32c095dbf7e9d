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

// The fields of each record in their order, for writing and reading alike. It is the layout of all stored
// replays.

void Pass(ObjectSerializer::Writer& writer, const auto&... fields) {
    writer.Write(fields...);
}
void Pass(ObjectSerializer::Reader& reader, auto&&... fields) {
    reader.Read(fields...);
}

void PassSnapshot(auto& stream, auto& snapshot) {
    Pass(stream, snapshot.hasCrossedFinishLine, snapshot.isStuckInStartGate, snapshot.isCrashing,
         snapshot.dontInterpolate, snapshot.hasFrontWheelContact, snapshot.hasRearWheelContact);
    Pass(stream, snapshot.timestamp);
    if (!snapshot.hasCrossedFinishLine) Pass(stream, snapshot.lap);
    if (snapshot.isStuckInStartGate) Pass(stream, snapshot.startGateAngle, 0.0f, 90.0f, 1);
    Pass(stream, snapshot.centerOfMass);
    Pass(stream, snapshot.bike);
    Pass(stream, snapshot.rider);
    Pass(stream, snapshot.input);
}

void PassBike(auto& stream, auto& bike) {
    Pass(stream, bike.frame);
    Pass(stream, bike.rearWheel);
    Pass(stream, bike.frontWheel);
}

void PassWheel(auto& stream, auto& wheel) {
    Pass(stream, wheel.position);
    Pass(stream, wheel.velocity);
    Pass(stream, wheel.angularVelocity);
    Pass(stream, wheel.contactAngle);
}

void PassBody(auto& stream, auto& body) {
    Pass(stream, body.position);
    Pass(stream, body.velocity);
    Pass(stream, body.angle);
    Pass(stream, body.angularVelocity);
}

void PassInput(auto& stream, auto& input) {
    Pass(stream, input.throttle, input.brakes, input.leanLeft, input.leanRight);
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

void PlayerSnapshot::Serialize(ObjectSerializer::Writer& writer) const {
    PassSnapshot(writer, *this);
}
void PlayerSnapshot::Deserialize(ObjectSerializer::Reader& reader) {
    PassSnapshot(reader, *this);
}

void PlayerSnapshot::Bike::Serialize(ObjectSerializer::Writer& writer) const {
    PassBike(writer, *this);
}
void PlayerSnapshot::Bike::Deserialize(ObjectSerializer::Reader& reader) {
    PassBike(reader, *this);
}

void PlayerSnapshot::Bike::Wheel::Serialize(ObjectSerializer::Writer& writer) const {
    PassWheel(writer, *this);
}
void PlayerSnapshot::Bike::Wheel::Deserialize(ObjectSerializer::Reader& reader) {
    PassWheel(reader, *this);
}

void PlayerSnapshot::Body::Serialize(ObjectSerializer::Writer& writer) const {
    PassBody(writer, *this);
}
void PlayerSnapshot::Body::Deserialize(ObjectSerializer::Reader& reader) {
    PassBody(reader, *this);
}

void PlayerSnapshot::Input::Serialize(ObjectSerializer::Writer& writer) const {
    PassInput(writer, *this);
}
void PlayerSnapshot::Input::Deserialize(ObjectSerializer::Reader& reader) {
    PassInput(reader, *this);
}
