#pragma once

#include "game/editor/Change.h"
#include "game/editor/EditorHandle.h"

#include <optional>

/// The knob at the end of the lap. Dragged to the left it cuts off what lies behind it, to the right it adds
/// a level run.
class HUDSculptEndMarker : public Engine::Component {
public:
    Engine::Ref<EditorHandle> handle;

    void OnCreate() override;
    void OnHide() override { newX.reset(); }
    void OnLateFrame() override;

    void OnGrab();
    void OnMove(Engine::Vector2 place);
    void OnRelease();

    ENGINE_DESCRIBE(HUDSculptEndMarker, (Engine::Component), handle, OnGrab, OnMove, OnRelease)

private:
    LevelEditor::Change CreateChange() const;

    std::optional<float> newX;  ///< where the lap is to end while the knob is dragged
};
