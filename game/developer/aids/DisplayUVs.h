#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <vector>

/// Shows how textures lie on the meshes below its object: a line stands on each corner, the redder the
/// farther right its place on the texture is, and the greener the higher.
class DisplayUVs : public Engine::Component {
public:
    float length = 1;  ///< of the lines, in metres

    void OnFirstFrame() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(DisplayUVs, (Engine::Component), length)

private:
    struct Corner {
        Engine::Vector3 position;
        Engine::Vector2 uv;
    };
    std::vector<Corner> corners;
    Engine::Vector2 min{0}, max{0};  ///< of all places on the texture
};
