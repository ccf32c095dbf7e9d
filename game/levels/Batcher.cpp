#include "game/levels/Batcher.h"

#include "engine/draw/MeshRenderer.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

void Batcher::Add(const MeshData& thing, std::shared_ptr<Material> material, float x) {
    const int stretch = static_cast<int>(std::floor(x / stretchLength));
    auto batch = std::ranges::find_if(
        batches, [&](const Batch& each) { return each.stretch == stretch && each.material == material; });
    if (batch == batches.end()) batch = batches.insert(batches.end(), {stretch, std::move(material), {}});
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
