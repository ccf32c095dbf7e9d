#pragma once

#include "engine/bodies/Collider.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Engine {

/// A surface of triangles, solid from both sides. As part of a body it is filled up to its convex hull.
class MeshCollider : public Collider {
public:
    /// Three indices for each triangle.
    void SetMesh(std::span<const Vector3> vertices, std::span<const uint32_t> indices);

    ENGINE_DESCRIBE(MeshCollider, (Collider))

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;

    std::vector<Vector3> points;
    std::vector<uint32_t> corners;
};

}  // namespace Engine
