#pragma once

#include "engine/draw/Renderer.h"

namespace Engine {

/// Throws the shadow of a mesh that itself is never seen. With it, something large throws its shadow by a few
/// triangles.
class ShadowRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

    Bounds bounds() const override;
    void Collect(const Camera& camera, std::vector<DrawCall>& calls) override;
};

}  // namespace Engine
