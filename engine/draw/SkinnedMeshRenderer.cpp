/*
 * Poses a mesh by its bones: the calls that MeshRenderer collects are given one matrix for each
 * bind pose.
 */
#include "engine/draw/SkinnedMeshRenderer.h"

#include <algorithm>

namespace Engine {

Bounds SkinnedMeshRenderer::bounds() const {
    if (!mesh || bones.empty() || !bones.front()) return MeshRenderer::bounds();
    // As if it were stiff, with room for its limbs.
    const Bounds stiff =
        mesh->bounds().Transformed(bones.front()->transform.matrix() * mesh->data().bindPoses.front());
    return Bounds::FromCentre(stiff.centre(), stiff.size() * 1.5f);
}

void SkinnedMeshRenderer::Collect(const Camera& camera, std::vector<DrawCall>& calls) {
    // Calls before this index came from others and must keep their own bones.
    const size_t first = calls.size();
    MeshRenderer::Collect(camera, calls);
    if (!mesh || mesh->data().bindPoses.empty()) return;
    const auto& poses = mesh->data().bindPoses;
    // A missing bone leaves the object's own matrix. The calls point to this vector, so it must
    // stay unchanged until they are drawn.
    matrices.assign(poses.size(), object().transform.matrix());
    for (size_t i = 0; i < std::min(poses.size(), bones.size()); ++i)
        if (bones[i]) matrices[i] = bones[i]->transform.matrix() * poses[i];
    for (size_t i = first; i < calls.size(); ++i) calls[i].bones = &matrices;
}

}  // namespace Engine
