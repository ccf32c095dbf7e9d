#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <vector>

/// Shows where the surfaces of the meshes below its object look: a blue line stands on each corner.
class DisplayNormals : public Engine::Component {
public:
    float length = 1;  ///< of the lines, in metres

    void OnFirstFrame() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(DisplayNormals, (Engine::Component), length)

private:
    struct Corner {
        Engine::Vector3 position, normal;
    };
    std::vector<Corner> corners;
};
