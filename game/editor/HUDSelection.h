#pragma once

#include "engine/ui/Graphic.h"
#include "game/editor/EditorHandle.h"
#include "game/editor/EditorPart.h"

/// The selected stretch on the board of the editor: a band as wide as it is, with a part as high as it is.
/// Knobs at its edges make it wider or narrower.
class HUDSelection : public Engine::Graphic, public LevelEditor::EditorPart {
public:
    Engine::Ref<EditorHandle> leftHandle, rightHandle;

    void OnCreate() override;
    void OnLateFrame() override;
    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(HUDSelection, (Engine::Graphic), leftHandle, rightHandle)
};
