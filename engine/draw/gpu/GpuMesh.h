#pragma once

#include "engine/draw/gpu/GpuContext.h"

#include <cstddef>
#include <vector>

namespace Engine {

class Mesh;
struct MeshData;

/// A mesh on the graphics card. One that changes is sent again into the same buffers.
class GpuMesh {
public:
    /// The card's copy of a mesh, sent there when it is missing or old.
    static const GpuMesh& Of(const Mesh& mesh);

    void Draw(size_t part) const;

private:
    GpuMesh();
    void Send(const MeshData& data);

    GpuName layout, corners, triangles;
    std::vector<size_t> partEnds;  ///< in bytes, of the triangles of each part
};

}  // namespace Engine
