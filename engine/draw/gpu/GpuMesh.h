#pragma once

#include "engine/draw/gpu/GpuContext.h"

#include <cstddef>
#include <vector>

namespace Engine {

class Mesh;

/// A mesh on the graphics card.
class GpuMesh {
public:
    /// The card's copy of a mesh, sent there when it is missing or old.
    static const GpuMesh& Of(const Mesh& mesh);

    void Draw(size_t part) const;

private:
    explicit GpuMesh(const Mesh& mesh);

    GpuName layout, corners, bones, triangles;
    std::vector<size_t> partEnds;  ///< number of corners up to the end of each part
};

}  // namespace Engine
