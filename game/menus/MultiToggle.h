#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Toggle.h"

#include <vector>

/// A switch whose parts have other colours when it is on, and that can show other parts then.
class MultiToggle : public Engine::Toggle {
public:
    struct ToggleGraphic {
        Engine::Ref<Engine::Graphic> graphic;
        bool showIfOn = true;
        bool showIfOff = true;
        Engine::Colour normalColor = Engine::Colour::white;
        Engine::Colour selectedColor = Engine::Colour::white;
        Engine::Colour disabledColor = Engine::Colour::white;
        ENGINE_DESCRIBE(ToggleGraphic, (), graphic, showIfOn, showIfOff, normalColor, selectedColor,
                        disabledColor)
    };

    std::vector<ToggleGraphic> toggleGraphics;

    void OnFrame() override;

    ENGINE_DESCRIBE(MultiToggle, (Toggle), toggleGraphics)
};
