/*
 * Hands a mesh to the cameras as a single draw call, using its first part and first material;
 * without either mesh or material it adds nothing.
 */
#include "engine/draw/ShadowRenderer.h"

#include "engine/core/SceneObject.h"

namespace Engine {

Bounds ShadowRenderer::bounds() const {
    return mesh ? mesh->bounds().Transformed(object().transform.matrix()) : Bounds();
}

void ShadowRenderer::Collect(const Camera&, std::vector<DrawCall>& calls) {
    if (mesh && !materials.empty())
        calls.push_back({mesh.get(), 0, materials.front().get(), object().transform.matrix()});
}

}  // namespace Engine
