#pragma once

#include "engine/draw/gpu/GpuContext.h"

#include <cstddef>
#include <map>
#include <vector>

namespace Engine {

class Mesh;
struct MeshData;

/// A mesh on the graphics card. One that changes is sent again into the same buffers.
class GpuMesh {
public:
    /// The card's copy of a mesh, sent there when it is missing or old.
    static const GpuMesh& Of(const Mesh& mesh);

    /// Draws parts that follow each other, and returns of how many triangles they are.
    size_t Draw(size_t part, size_t count = 1) const { return Draw(fine, part, count); }
    /// The same without what is smaller than a size in metres.
    size_t DrawCoarse(const Mesh& mesh, size_t part, size_t count, float smallest) const;

private:
    struct Triangles {
        GpuName buffer;
        std::vector<size_t> partEnds;  ///< in bytes

        void Send(const std::vector<std::vector<uint32_t>>& parts);
    };

    GpuMesh();
    void Send(const MeshData& data);
    size_t Draw(const Triangles& triangles, size_t part, size_t count) const;

    GpuName layout, corners;
    Triangles fine;
    mutable std::map<float, Triangles> coarse;  ///< by what is left out, and only what was needed
};

}  // namespace Engine
