#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Control.h"
#include "engine/ui/Rectangle.h"

/// Two values at once, which a finger sets on an area.
class Slider2D : public Engine::Control, public Engine::DragTarget {
public:
    Engine::Ref<Engine::Rectangle> button;        ///< the handle, in the middle of the area at (0.5, 0.5)
    Engine::Event<Engine::Vector2> valueChanged;  ///< by the player

    /// From (0, 0) at the lower left to (1, 1).
    const Engine::Vector2& sliderValue() const { return value; }
    void SetSliderValue(const Engine::Vector2& newValue);

    void OnPointerDown(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;

    ENGINE_DESCRIBE(Slider2D, (Control), button, valueChanged, SetSliderValue)

private:
    Engine::Vector2 value{0, 0};
};
