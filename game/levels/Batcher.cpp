#include "game/levels/Batcher.h"

#include "engine/draw/MeshRenderer.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

void Batcher::Add(const Model::Part& thing, const glm::mat4& place) {
    const int stretch = static_cast<int>(std::floor(place[3].x / stretchLength));
    const auto& material = thing.materials.front();
    auto batch = std::ranges::find_if(
        batches, [&](const Batch& each) { return each.stretch == stretch && each.material == material; });
    if (batch == batches.end()) batch = batches.insert(batches.end(), {stretch, material, {}});
    batch->content.Append(thing.mesh->data(), place);
}

void Batcher::Build(SceneObject& parent) {
    for (Batch& batch : batches) {
        auto& renderer = SceneObject::Create("Batch", &parent).Add<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>(std::move(batch.content));
        renderer.materials = {batch.material};
    }
    batches.clear();
}
