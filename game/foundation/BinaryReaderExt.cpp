/*
 * Reads and writes a rotation and a body's motion in one fixed binary layout. The reading and
 * writing halves mirror each other field by field, so a change to one needs the same change in the
 * other.
 */
#include "game/foundation/BinaryReaderExt.h"

#include "engine/bodies/RigidBody.h"
#include "engine/core/SceneObject.h"
#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"

Engine::Quaternion BinaryReaderExt::ReadQuaternion(Engine::BinaryReader& reader) {
    return Engine::FromEulerAngles(reader.ReadVector3());
}

void BinaryReaderExt::Write(Engine::BinaryWriter& writer, const Engine::Quaternion& rotation) {
    writer.Write(Engine::ToEulerAngles(rotation));
}

void BinaryReaderExt::ReadRigidbody(Engine::BinaryReader& reader, Engine::RigidBody& body) {
    Engine::Transform& place = body.object().transform;
    // Separate statements fix the order of reading, which must be that of Write below: position,
    // angles, velocity, angular velocity.
    place.SetPosition(reader.ReadVector3());
    place.SetRotation(ReadQuaternion(reader));
    body.velocity = reader.ReadVector3();
    body.angularVelocity = reader.ReadVector3();
}

void BinaryReaderExt::Write(Engine::BinaryWriter& writer, const Engine::RigidBody& body) {
    writer.Write(body.object().transform.position());
    Write(writer, body.object().transform.rotation());
    writer.Write(body.velocity);
    writer.Write(body.angularVelocity);
}
