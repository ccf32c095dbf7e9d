#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/EditorHandle.h"
#include "game/editor/EditorPart.h"

/// The poles at the start and the finish of the track, as high as the gates in a race. The player moves the
/// finish by its chequered banner.
class HUDOffsetEndMarker : public Engine::Graphic, public LevelEditor::EditorPart {
public:
    Engine::Ref<Engine::Rectangle> flag;  ///< the sign on the banner at the start
    Engine::Ref<EditorHandle> handle;     ///< the banner at the finish

    void OnLateFrame() override;
    void Draw(Engine::Brush& brush) override;

    void OnMove(Engine::Vector2 place);
    void OnRelease();

    ENGINE_DESCRIBE(HUDOffsetEndMarker, (Engine::Graphic), flag, handle, OnMove, OnRelease)
};
