#pragma once

#include "engine/draw/Renderer.h"

namespace Engine {

/// Shows a mesh where its object stands.
class MeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

    /// The mesh as a copy of its own that no other renderer shares.
    Mesh& OwnMesh();

    Bounds bounds() const override;
    void Collect(const Camera& camera, std::vector<DrawCall>& calls) override;

private:
    std::shared_ptr<Mesh> ownMesh;
};

}  // namespace Engine
