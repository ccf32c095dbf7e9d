#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"

/// Calls a function with each corner of the meshes on an object and below it: who shows the mesh, the
/// corner's number in it, and its place in the world.
template <class Function>
void ForEachMeshCorner(const Engine::SceneObject& object, Function function) {
    object.ForEach<Engine::MeshRenderer>([&](const Engine::MeshRenderer& renderer) {
        if (!renderer.mesh) return;
        const Engine::MeshData& mesh = renderer.mesh->data();
        for (size_t i = 0; i < mesh.positions.size(); ++i)
            function(renderer, i, renderer.object().transform.ToWorld(mesh.positions[i]));
    });
}
