#pragma once

#include "engine/ui/Pointer.h"
#include "game/editor/EditorTool.h"

#include <map>

class HUDEditor;

/// Draws the track with a finger. A stroke begins anywhere in the selected stretch, which grows with it;
/// going back over it draws it anew. It snaps to the track where it begins or ends close by. The tool's own
/// rectangle is what the finger draws on; a press there selects nothing.
class HUDSculptFreehandTool : public LevelEditor::EditorTool,
                              public Engine::PressTarget,
                              public Engine::DragTarget {
public:
    std::optional<LevelEditor::TrackClip> GetMergedTrackClip(bool clampToScreen) override;
    void Refresh() override;

    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;
    void OnClick(const Engine::PointerEvent& event) override;
    void OnHide() override;

    ENGINE_DESCRIBE(HUDSculptFreehandTool, (EditorTool))

private:
    HUDEditor& overlay() const;
    Engine::Vector2 ToLap(const Engine::Vector2& pixel, const Engine::PointerEvent& event) const;
    void DrawTo(Engine::Vector2 place);
    void MovePoint(int column, float height);
    void SnapToTrack(float x, float& height) const;
    void Apply();
    void LetGo();

    std::map<int, float> stroke;  ///< its height in columns of the grid; between them it is straight
    int lastColumn = 0;           ///< where the finger is
    Engine::Vector2 lastPlace{0, 0};
    float lift = 0;             ///< of the stroke above the finger
    std::optional<int> finger;  ///< that draws
};
