/*
 * Gathers geometry by material as it is added, then turns each heap into one still renderer below
 * the parent and empties itself for the next filling.
 */
#include "game/levels/Batcher.h"

#include "engine/draw/MeshRenderer.h"

#include <algorithm>

using namespace Engine;

void Batcher::Add(const MeshData& thing, const std::shared_ptr<Material>& material) {
    // Compares pointers, so two alike materials that are separate objects get separate batches.
    auto batch = std::ranges::find(batches, material, &Batch::material);
    if (batch == batches.end()) batch = batches.insert(batches.end(), {material, {}});
    batch->content.Append(thing, glm::mat4(1));
}

void Batcher::Build(SceneObject& parent) {
    for (Batch& batch : batches) {
        auto& renderer = SceneObject::Create("Batch", &parent).Add<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>(std::move(batch.content));
        renderer.materials = {batch.material};
        renderer.isStill = true;
    }
    batches.clear();
}
