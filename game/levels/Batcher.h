#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/Model.h"

#include <vector>

/// Joins many small things that stand still into a few large meshes, so that the graphics card is not asked
/// for each of them: one mesh for each material and each stretch of the track.
class Batcher {
public:
    static constexpr float stretchLength =
        40;  ///< metres: more than a camera sees of what stands beside the track

    /// Adds a thing at a place in the world. It must have one material.
    void Add(const Engine::Model::Part& thing, const glm::mat4& place);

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
