#pragma once

#include "engine/ui/Graphic.h"
#include "game/editor/EditorPart.h"

/// The tracing paper of the track editor: it hides the lower part of the world behind it, and its grid has a
/// line for each metre.
class EditorPaper : public Engine::Graphic, public LevelEditor::EditorPart {
public:
    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(EditorPaper, (Engine::Graphic))

private:
    void DrawGrid(Engine::Brush& brush, float spacing, float width, float opacity) const;
};
