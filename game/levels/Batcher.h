#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"

#include <vector>

/// Joins many small things that stand still into a few large meshes, so that the graphics card is not asked
/// for each of them: one mesh for each material and each stretch of the track.
class Batcher {
public:
    /// In metres: more than a camera sees of what stands beside the track.
    static constexpr float stretchLength = 40;

    /// Adds a thing that lies where it is to be seen. Its stretch is the one that holds the x.
    void Add(const Engine::MeshData& thing, std::shared_ptr<Engine::Material> material, float x);

    /// Shows everything below an object.
    void Build(Engine::SceneObject& parent);

private:
    struct Batch {
        int stretch;
        std::shared_ptr<Engine::Material> material;
        Engine::MeshData content;
    };
    std::vector<Batch> batches;
};
