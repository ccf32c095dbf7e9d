/*
 * Turns a mesh and its materials into draw calls, and places its box in the world; a shared mesh
 * is copied when a caller wants one to change.
 */
#include "engine/draw/MeshRenderer.h"

#include "engine/core/SceneObject.h"

#include <algorithm>

namespace Engine {

Mesh& MeshRenderer::OwnMesh() {
    // A mesh assigned since the last call differs from `ownMesh` and is copied anew.
    if (!mesh || mesh != ownMesh)
        mesh = ownMesh = mesh ? std::make_shared<Mesh>(*mesh) : std::make_shared<Mesh>();
    return *ownMesh;
}

Bounds MeshRenderer::bounds() const {
    return mesh ? mesh->bounds().Transformed(object().transform.matrix()) : Bounds();
}

void MeshRenderer::Collect(const Camera&, std::vector<DrawCall>& calls) {
    if (!mesh || materials.empty()) return;
    // Parts beyond the last material reuse it: with 2 materials, part 3 takes index 1.
    for (size_t part = 0; part < mesh->data().parts.size(); ++part)
        if (const auto& material = materials[std::min(part, materials.size() - 1)];
            material && !mesh->data().parts[part].empty())
            calls.push_back({mesh.get(), part, material.get(), object().transform.matrix()});
}

}  // namespace Engine
