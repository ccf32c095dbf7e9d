#pragma once

#include "engine/core/SceneObject.h"

namespace Engine {

/// Turns a bone so that it looks at something, as a head does.
struct AimSolver {
    Ref<SceneObject> bone;
    Vector3 axis{0, 0, 1};      ///< on the bone: what points at the goal
    Vector3 poleAxis{0, 1, 0};  ///< on the bone: what leans towards the pole as far as the goal allows

    /// Both are places in the world.
    void Solve(const Vector3& goal, const Vector3& pole) const;
};

}  // namespace Engine
