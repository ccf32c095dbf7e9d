/*
 * Shares one bike's mesh with another and sorts the receiver's bones by name, because a skinned
 * mesh refers to its bones by index.
 */
#include "game/graphics/BikeGraphicsUtil.h"

#include "engine/draw/SkinnedMeshRenderer.h"

#include <algorithm>
#include <utility>

using namespace Engine;

void BikeGraphicsUtil::SetSharedBikeMesh(SkinnedMeshRenderer& bike, const SkinnedMeshRenderer& other) {
    bike.mesh = other.mesh;
    auto& bones = bike.bones;
    for (size_t i = 0; i < std::min(bones.size(), other.bones.size()); ++i) {
        // Searching from i on leaves the bones already matched in place; a name without a match is
        // skipped.
        const auto match = std::find_if(bones.begin() + static_cast<ptrdiff_t>(i), bones.end(),
                                        [&](const auto& bone) { return bone->name == other.bones[i]->name; });
        if (match != bones.end()) std::swap(bones[i], *match);
    }
}
