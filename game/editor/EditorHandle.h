#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"

class HUDEditor;

/// A knob on the board of the track editor that the player drags or presses. Knobs on the same object can be
/// dragged at once, by several fingers; while they are, nothing else on the screen reacts.
///
/// All places are on the board, in units of its canvas from its lower left corner. The owner puts the knob
/// where it belongs in every frame.
class EditorHandle : public Engine::Component, public Engine::PressTarget, public Engine::DragTarget {
public:
    Engine::Event<> onGrab;
    Engine::Event<Engine::Vector2> onMove;  ///< where the knob is to be
    Engine::Event<> onRelease;              ///< not when the knob vanishes while it is held
    Engine::Event<> onClick;

    void PlaceAt(const Engine::Vector2& place);

    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;
    void OnClick(const Engine::PointerEvent& event) override;
    void OnHide() override;

    ENGINE_DESCRIBE(EditorHandle, (Engine::Component), onGrab, onMove, onRelease, onClick)

private:
    HUDEditor& overlay() const;
    void LetGo();

    Engine::Vector2 touchOffset{0, 0};  ///< from the knob to the finger
    bool isDragging = false;
};
