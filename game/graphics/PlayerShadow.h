#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/draw/MeshRenderer.h"

#include <vector>

struct LevelData;

/// A soft strip of shadow on the track below something that moves, so that one sees where it will land. It
/// lies under the joints, as long and as deep as they are apart.
class PlayerShadow : public Engine::MeshRenderer {
public:
    std::vector<Engine::Ref<Engine::SceneObject>> followJoints;
    float leftMargin = 0;  ///< metres that the strip reaches beyond the joints
    float rightMargin = 0;
    float depthMargin = 0;

    void Init(const LevelData& newLevel) { level = &newLevel; }

    void OnCreate() override;
    void OnLateFrame() override;

    ENGINE_DESCRIBE(PlayerShadow, (Engine::Renderer), followJoints, leftMargin, rightMargin, depthMargin)

private:
    const LevelData* level = nullptr;
};
