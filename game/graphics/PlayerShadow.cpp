/*
 * Rebuilds a strip of mesh along the track in the late frame. The joints and margins give its ends
 * and depth, the level its height at each column. Nothing is built until Init has named the level
 * and there are joints to follow.
 */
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
    constexpr float longest = 50;    // metres; what is torn farther apart throws none
    if (!level || followJoints.empty()) return;

    Bounds joints;
    for (const auto& joint : followJoints) joints.Enclose(joint->transform.position());
    const float left = joints.min.x - leftMargin, length = joints.max.x + rightMargin - left;
    const float depth = (joints.max.z - joints.min.z) / 2 + depthMargin;
    // The object stands at height 0 and unturned, so the points below can use track heights as
    // they are.
    object().transform.SetPosition({left, 0, (joints.min.z + joints.max.z) / 2});
    object().transform.SetRotation(QuaternionExt::RotateZ(0));

    MeshData& strip = OwnMesh().Edit();
    strip.positions.clear();
    strip.uvs.clear();
    strip.parts.front().clear();
    // The strip has been emptied by now, so nothing is drawn. Written this way, the test also
    // stops a length that is not a number.
    if (!(length <= longest)) return;
    // A column of two points at each end, and one wherever the track has a corner.
    const float firstCorner = (std::floor(left / step) + 1) * step - left;
    // With left at 1.07 and a length of 0.5 the first corner lies at 0.13; ceil(1.85) gives 2
    // corners, at 0.13 and 0.33, and the end follows at 0.5.
    const int corners = std::max(static_cast<int>(std::ceil((length - firstCorner) / step)), 0);
    for (int column = 0; column <= corners + 1; ++column) {
        const float x = column == 0         ? 0
                        : column <= corners ? firstCorner + step * static_cast<float>(column - 1)
                                            : length;
        const float y = level->trackData.GetCachedElevation(left + x) + height;
        for (const float side : {-1.0f, 1.0f}) {
            strip.positions.emplace_back(x, y, side * depth);
            strip.uvs.emplace_back(x / length, (side + 1) / 2);
        }
        if (column == 0) continue;
        const auto first = static_cast<uint32_t>(2 * column);
        strip.parts.front().insert(strip.parts.front().end(),
                                   {first - 2, first - 1, first, first - 1, first + 1, first});
    }
}
