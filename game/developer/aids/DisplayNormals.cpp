/*
 * Gathers the place and direction of the mesh corners once, on the first frame, and draws them
 * again on every frame from that list.
 */
#include "game/developer/aids/DisplayNormals.h"

#include "engine/data/Type.h"
#include "engine/draw/DebugLines.h"
#include "game/developer/aids/MeshCorners.h"

using namespace Engine;

ENGINE_TYPE(DisplayNormals)

void DisplayNormals::OnFirstFrame() {
    ForEachMeshCorner(object(), [this](const MeshRenderer& renderer, size_t i, const Vector3& place) {
        const auto& normals = renderer.mesh->data().normals;
        // Meshes without normals are left out. A normal is a direction, so it is rotated but not
        // moved.
        if (!normals.empty()) corners.push_back({place, renderer.object().transform.rotation() * normals[i]});
    });
}

void DisplayNormals::OnFrame() {
    for (const auto& [position, normal] : corners)
        DebugLines::Add(position, position + length * normal, {0, 0, 1, 1});
}
