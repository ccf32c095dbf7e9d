#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Toggle.h"

/// Gives an icon the colour that says whether a toggle is on.
class ToggleIconColor : public Engine::Component {
public:
    Engine::Ref<Engine::Toggle> toggle;
    Engine::Ref<Engine::Graphic> target;
    Engine::Colour colorOn = Engine::Colour::white;
    Engine::Colour colorOff = Engine::Colour::white;

    void OnFrame() override {
        if (toggle) target->colour = toggle->isOn() ? colorOn : colorOff;
    }

    ENGINE_DESCRIBE(ToggleIconColor, (Engine::Component), toggle, target, colorOn, colorOff)
};
