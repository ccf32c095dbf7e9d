#pragma once

#include "engine/math/Quaternion.h"

namespace Engine {
class BinaryReader;
class BinaryWriter;
class RigidBody;
}  // namespace Engine

/// More values in the binary form of our files.
namespace BinaryReaderExt {

/// A rotation is its angles about x, y and z, see FromEulerAngles.
Engine::Quaternion ReadQuaternion(Engine::BinaryReader& reader);
void Write(Engine::BinaryWriter& writer, const Engine::Quaternion& rotation);

/// How a body stands and moves: its place and its rotation in the world, its velocity and its angular
/// velocity.
void ReadRigidbody(Engine::BinaryReader& reader, Engine::RigidBody& body);
void Write(Engine::BinaryWriter& writer, const Engine::RigidBody& body);

}  // namespace BinaryReaderExt
