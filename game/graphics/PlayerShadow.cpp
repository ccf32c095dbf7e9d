#include "game/graphics/PlayerShadow.h"

#include "engine/data/Type.h"
#include "game/foundation/QuaternionExt.h"
#include "game/levels/LevelData.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(PlayerShadow)

void PlayerShadow::OnCreate() {
    castsShadow = false;
    materials = {std::make_shared<Material>("Strip")};
}

void PlayerShadow::OnLateFrame() {
    constexpr float step = 0.2f;     // metres between two height samples
    constexpr float height = 0.05f;  // above the track
    if (!level || followJoints.empty()) return;

    Bounds joints;
    for (const auto& joint : followJoints) joints.Enclose(joint->transform.position());
    const float left = joints.min.x - leftMargin, right = joints.max.x + rightMargin;
    const float depth = (joints.max.z - joints.min.z) / 2 + depthMargin;
    object().transform.SetPosition({left, 0, (joints.min.z + joints.max.z) / 2});
    object().transform.SetRotation(QuaternionExt::RotateZ(0));

    MeshData& strip = OwnMesh().Edit();
    strip.positions.clear();
    strip.uvs.clear();
    strip.parts.front().clear();
    // A column of two points at each end, and one wherever the track has a corner.
    for (float x = left; x <= right;) {
        const float y = level->trackData.GetCachedElevation(x) + height;
        const auto column = static_cast<uint32_t>(strip.positions.size());
        for (const float side : {-1.0f, 1.0f}) {
            strip.positions.emplace_back(x - left, y, side * depth);
            strip.uvs.emplace_back((x - left) / (right - left), (side + 1) / 2);
        }
        if (column > 0)
            strip.parts.front().insert(strip.parts.front().end(),
                                       {column - 2, column - 1, column, column - 1, column + 1, column});
        if (x == right) break;
        x = std::min((std::floor(x / step) + 1) * step, right);
    }
}
