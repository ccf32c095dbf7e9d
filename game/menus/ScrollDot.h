#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// Stands for a page: its dot grows while that page is shown.
class ScrollDot : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> dot;
    float tweenTime = 0.2f;  ///< seconds

    void SetSelected(bool isSelected) { tweenTarget = isSelected ? 1.f : 0.f; }

    void OnFrame() override;

    ENGINE_DESCRIBE(ScrollDot, (Engine::Component), dot, tweenTime)

private:
    float tweenTarget = 0;
    float currentTween = 0;
};
