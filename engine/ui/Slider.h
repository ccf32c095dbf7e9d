#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"

#include <optional>

namespace Engine {

/// A value that a finger sets along a line, as long as its rectangle is wide.
class Slider : public Control, public DragTarget {
public:
    // Set the range before the value.
    float least = 0;
    float most = 1;
    bool isWhole = false;   ///< only whole numbers
    Event<float> onChange;  ///< only when it really changes, also from code

    float value() const { return current; }
    void SetValue(float value);
    /// Where the value lies within the range, 0 to 1.
    float share() const { return most > least ? (current - least) / (most - least) : 0; }

    bool OnArrow(const Vector2& direction) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

    ENGINE_DESCRIBE(Slider, (Control), least, most, isWhole, onChange, SetValue)

private:
    void Follow(const PointerEvent& event);

    float current = 0;
};

/// What a slider looks like: its line with a knob.
class SliderFace : public Graphic {
public:
    void OnCreate() override;
    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(SliderFace, (Graphic))

private:
    Ref<Slider> slider;
};

/// How far something has come: orange while it runs, lagoon when it is done.
class ProgressBar : public Graphic {
public:
    float value = 0;  ///< 0 to 1
    bool isStopped = false;
    std::optional<Colour> back;  ///< of the empty part

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(ProgressBar, (Graphic), value, isStopped, back)
};

}  // namespace Engine
