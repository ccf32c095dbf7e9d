#pragma once

#include "engine/draw/Mesh.h"

namespace MeshExt {

/// Divides each triangle into four, so many times, without changing the shape. Normals are worked out anew.
/// Not for figures, which bend.
void Tessellate(Engine::MeshData& mesh, int times);

}  // namespace MeshExt
