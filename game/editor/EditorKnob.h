#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"

class HUDEditor;

/// A knob on the board of the track editor that the player presses. The owner puts it where it belongs in
/// every frame, in units of the board's canvas from its lower left corner.
class EditorKnob : public Engine::Component, public Engine::PressTarget {
public:
    Engine::Event<> onClick;

    void PlaceAt(const Engine::Vector2& place);

    void OnClick(const Engine::PointerEvent& event) override;

    ENGINE_DESCRIBE(EditorKnob, (Engine::Component), onClick)

protected:
    HUDEditor& overlay() const;
};
