#pragma once

#include "engine/draw/GpuCopy.h"
#include "engine/math/Bounds.h"
#include "engine/math/Colour.h"
#include "engine/math/Vector.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Engine {

/// What a mesh is made of. Each list but `positions` may be empty; else it has one entry for each position.
struct MeshData {
    std::vector<Vector3> positions;
    std::vector<Vector3> normals;
    std::vector<Colour> colours;  ///< linear; what they mean is up to the material
    std::vector<Vector2> uvs;     ///< places on a texture: (0, 0) is its lower left corner
    /// For each part, which is drawn with a material of its own: three positions for each triangle, clockwise
    /// as seen from its front.
    std::vector<std::vector<uint32_t>> parts{1};

    // Only for figures, which bend: their bones pull at each position.
    std::vector<std::array<uint8_t, 4>> bones;  ///< the bones that pull at a position
    /// How strongly each of them does; the sum is 1. Without bones these are free values for the shader.
    std::vector<Vector4> weights;
    std::vector<glm::mat4> bindPoses;  ///< for each bone: from the mesh to the bone as it was modelled

    /// The box around all positions.
    Bounds bounds() const;
    /// Adds what another mesh is made of, moved and turned by a matrix. All its triangles join the first
    /// part.
    void Append(const MeshData& other, const glm::mat4& matrix);
    /// Smooth normals from the triangles around each position.
    void RecalculateNormals();
    /// Cuts a mesh between triangles into some that lie beside each other along x and are about so wide.
    static std::vector<MeshData> Slice(MeshData mesh, float width);
};

/// A shape of triangles. Renderers share meshes; copy one to have a mesh of your own.
class Mesh {
public:
    Mesh() = default;
    explicit Mesh(MeshData content) : content(std::move(content)) {}

    const MeshData& data() const { return content; }
    /// What the mesh is made of, to change it: bounds and the next drawing follow.
    MeshData& Edit();

    /// That of what it is made of, worked out once.
    const Bounds& bounds() const;

private:
    friend class GpuMesh;

    MeshData content;
    mutable Bounds box;
    mutable bool isBoxCurrent = false;
    mutable bool isGpuCurrent = false;
    mutable GpuCopy gpu;
};

}  // namespace Engine
