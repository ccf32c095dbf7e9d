#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"

#include <vector>

/// Joins many small things that stand still into a few large meshes, one for each material, so that the
/// graphics card is not asked for each of them.
class Batcher {
public:
    /// Adds a thing that lies where it is to be seen.
    void Add(const Engine::MeshData& thing, const std::shared_ptr<Engine::Material>& material);

    /// Shows everything below an object.
    void Build(Engine::SceneObject& parent);

private:
    struct Batch {
        std::shared_ptr<Engine::Material> material;
        Engine::MeshData content;
    };
    std::vector<Batch> batches;
};
