/*
 * Notes where each corner stands and its place on the texture once, in the first frame, then draws
 * the lines from that list, so they don't follow meshes that move later.
 */
#include "game/developer/aids/DisplayUVs.h"

#include "engine/data/Type.h"
#include "engine/draw/DebugLines.h"
#include "engine/math/Scalar.h"
#include "game/developer/aids/MeshCorners.h"

#include <limits>

#include <glm/common.hpp>

using namespace Engine;

ENGINE_TYPE(DisplayUVs)

void DisplayUVs::OnFirstFrame() {
    // Both bounds start inverted, so the first corner replaces them whatever its values.
    min = Vector2(std::numeric_limits<float>::max());
    max = -min;
    ForEachMeshCorner(object(), [this](const MeshRenderer& renderer, size_t i, const Vector3& place) {
        const auto& uvs = renderer.mesh->data().uvs;
        if (uvs.empty()) return;
        corners.push_back({place, uvs[i]});
        min = glm::min(min, uvs[i]);
        max = glm::max(max, uvs[i]);
    });
}

void DisplayUVs::OnFrame() {
    for (const auto& [position, uv] : corners)
        DebugLines::Add(position, position + Vector3(0, length, 0),
                        {InverseLerp(min.x, max.x, uv.x), InverseLerp(min.y, max.y, uv.y), 0, 1});
}
