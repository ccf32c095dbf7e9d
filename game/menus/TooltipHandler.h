#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// Shows or hides all tooltips below it.
class TooltipHandler : public Engine::Component {
public:
    bool areVisible = true;
    float fontSize = 40;

    void UpdateChildTooltips();

    ENGINE_DESCRIBE(TooltipHandler, (Engine::Component), areVisible, fontSize)
};
