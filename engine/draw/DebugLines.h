#pragma once

#include "engine/math/Colour.h"
#include "engine/math/Vector.h"

namespace Engine {

/// Coloured lines in the world for developers, drawn over everything else.
namespace DebugLines {

/// How long a line stays: until the next frame, or until the next fixed step.
enum class Lasting { Frame, FixedStep };

/// The width is in pixels.
void Add(const Vector3& from, const Vector3& to, const Colour& colour, Lasting lasting = Lasting::Frame,
         float width = 2);

}  // namespace DebugLines
}  // namespace Engine
