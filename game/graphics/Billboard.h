#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Curve.h"
#include "engine/ui/CanvasGroup.h"

/// Fades what stands on a canvas in the world with its distance from the camera, and can turn it to face it.
class Billboard : public Engine::Component {
public:
    Engine::Curve alphaAtDistance;  ///< opacity over metres
    bool aimTowardsCamera = false;
    Engine::Vector3 worldUp{0, 1, 0};

    void OnLateFrame() override;

    ENGINE_DESCRIBE(Billboard, (Engine::Component), alphaAtDistance, aimTowardsCamera, worldUp)
};
