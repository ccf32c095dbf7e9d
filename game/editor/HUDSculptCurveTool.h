#pragma once

#include "game/editor/EditorHandle.h"
#include "game/editor/EditorTool.h"
#include "game/editor/HandleLine.h"

/// Bends the selected stretch. A curve runs from one end to the other; the player drags its ends up and down,
/// and the two knobs that pull at it anywhere between them. The track keeps its bumps and follows as the
/// curve has moved, until a press on the button in the middle leaves nothing but the curve.
class HUDSculptCurveTool : public LevelEditor::EditorTool {
public:
    Engine::Ref<EditorHandle> leftRoot, leftControl, rightRoot, rightControl;
    Engine::Ref<HandleLine> leftLine, rightLine, curveLine;
    Engine::Ref<Engine::Rectangle> applyButton;

    void OnSelectionChanged() override;
    void OffsetSelection(const Engine::Vector3& offset) override;
    void ApplyToolSettings(const LevelEditor::Change::ISettings& settings) override;
    std::optional<LevelEditor::TrackClip> GetMergedTrackClip(bool clampToScreen) override;
    void Refresh() override;

    void OnMoveLeftRoot(Engine::Vector2 place);
    void OnMoveRightRoot(Engine::Vector2 place);
    void OnMoveLeftControl(Engine::Vector2 place);
    void OnMoveRightControl(Engine::Vector2 place);
    void OnRelease();
    void OnClickApply();

    ENGINE_DESCRIBE(HUDSculptCurveTool, (EditorTool), leftRoot, leftControl, rightRoot, rightControl,
                    leftLine, rightLine, curveLine, applyButton, OnMoveLeftRoot, OnMoveRightRoot,
                    OnMoveLeftControl, OnMoveRightControl, OnRelease, OnClickApply)

private:
    struct CurveToolSettings : LevelEditor::Change::ISettings {
        Engine::Vector3 leftHandle, rightHandle;  ///< from the ends to the knobs
    };

    TrackPoint& left() { return *curvedClip.trackPoints.front(); }
    TrackPoint& right() { return *curvedClip.trackPoints.back(); }
    static std::shared_ptr<CurveToolSettings> SettingsOf(const LevelEditor::TrackClip& curve);
    void Commit(LevelEditor::TrackClip clip);

    // Each is a single curve between two points.
    LevelEditor::TrackClip referenceClip;  ///< at rest: as the track runs at the stretch's ends
    LevelEditor::TrackClip curvedClip;     ///< as the player has shaped it
};
