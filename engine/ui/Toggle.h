#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"

namespace Engine {

/// A switch that is on or off.
class Toggle : public Control {
public:
    Event<bool> onChange;  ///< only when it really changes, also from code

    bool isOn() const { return on; }
    void SetOn(bool isOn);

    void OnClick(const PointerEvent& event) override;

    ENGINE_DESCRIBE(Toggle, (Control), onChange, SetOn)

private:
    bool on = false;
};

/// What a toggle looks like. Its knob bears a sign, so that colour alone never tells.
class ToggleFace : public Graphic {
public:
    void OnCreate() override;
    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(ToggleFace, (Graphic))

private:
    Ref<Toggle> toggle;
};

}  // namespace Engine
