#pragma once

#include "game/editor/EditorKnob.h"

/// A knob that the player also drags. Knobs on the same object can be dragged at once, by several fingers;
/// while they are, nothing else on the screen reacts.
class EditorHandle : public EditorKnob, public Engine::DragTarget {
public:
    Engine::Event<> onGrab;
    Engine::Event<Engine::Vector2> onMove;  ///< where the knob is to be
    Engine::Event<> onRelease;              ///< not when the knob vanishes while it is held

    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;
    void OnHide() override;

    ENGINE_DESCRIBE(EditorHandle, (EditorKnob), onGrab, onMove, onRelease)

private:
    void LetGo();

    Engine::Vector2 touchOffset{0, 0};  ///< from the knob to the finger
    bool isDragging = false;
};
