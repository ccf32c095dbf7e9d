#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"

namespace Engine {

/// Shows a figure: a mesh that bends with its bones, which are objects somewhere in the scene. There can be
/// 64 of them.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    std::vector<Ref<SceneObject>> bones;  ///< in the order of the mesh's bind poses

    Bounds bounds() const override;
    void Collect(const Camera& camera, std::vector<DrawCall>& calls) override;

private:
    std::vector<glm::mat4> matrices;  ///< of the bones in this frame
};

}  // namespace Engine
