#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// Shows or hides all tooltips below it. Of those that lie over each other only the uppermost can be seen.
class TooltipHandler : public Engine::Component {
public:
    bool areVisible = true;
    float fontSize = 40;

    void UpdateChildTooltips();
    void OnLateFrame() override;

    ENGINE_DESCRIBE(TooltipHandler, (Engine::Component), areVisible, fontSize)
};
