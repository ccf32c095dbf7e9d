#pragma once

#include "engine/ui/LocalisedText.h"
#include "game/editor/Change.h"
#include "game/editor/EditorHandle.h"
#include "game/editor/EditorPart.h"

#include <optional>

/// The knob at the end of the lap, with the length of the track on it. Dragged to the left it cuts off what
/// lies behind it, to the right it adds a level run; held at an edge of the screen it moves the board along.
/// While the end of the lap is not on the screen the knob waits at the edge, and leads there when it is used.
class HUDSculptEndMarker : public Engine::Component, public LevelEditor::EditorPart {
public:
    Engine::Ref<EditorHandle> handle;
    Engine::Ref<Engine::LocalisedText> length;  ///< from the start to the finish
    Engine::Ref<Engine::SceneObject> tip;       ///< tells what the knob is for

    void OnCreate() override;
    void OnHide() override { newX.reset(); }
    void OnFrame() override;
    void OnLateFrame() override;

    void ShowEnd();
    void OnGrab();
    void OnMove(Engine::Vector2 place);
    void OnRelease();

    ENGINE_DESCRIBE(HUDSculptEndMarker, (Engine::Component), handle, length, tip, ShowEnd, OnGrab, OnMove,
                    OnRelease)

private:
    LevelEditor::Change CreateChange() const;
    void ShowLength();

    std::optional<float> newX;       ///< where the lap is to end while the knob is dragged
    float held = 0;                  ///< where the player wants the knob meanwhile, along the board
    std::optional<int> shownLength;  ///< in metres
};
