#pragma once

#include "engine/ui/Picture.h"
#include "game/editor/EditorHandle.h"
#include "game/editor/EditorTool.h"

/// Treats the selected stretch as a picture in a frame. Its right edge makes it longer or shorter, its upper
/// and lower ones higher or flatter, and the left one moves all of it up and down. Squeezed to nothing it is
/// deleted; a trash can says so before the player lets go.
class HUDSculptScaleTool : public LevelEditor::EditorTool {
public:
    Engine::Ref<EditorHandle> rightHandle, upHandle, downHandle, moveHandle;
    Engine::Ref<Engine::Polyline> frame;
    Engine::Ref<Engine::Rectangle> trashcan;

    void OnSelectionChanged() override;
    std::optional<LevelEditor::TrackClip> GetMergedTrackClip(bool clampToScreen) override;
    void Preview(TrackData& track) override;
    /// Whoever has squeezed the stretch to nothing still holds the knob.
    bool hasWork() const override { return EditorTool::hasWork() || isSqueezed(); }
    void Refresh() override;

    void OnMoveRight(Engine::Vector2 place);
    void OnMoveUp(Engine::Vector2 place);
    void OnMoveDown(Engine::Vector2 place);
    void OnMoveAll(Engine::Vector2 place);
    void OnRelease();

    ENGINE_DESCRIBE(HUDSculptScaleTool, (EditorTool), rightHandle, upHandle, downHandle, moveHandle, frame,
                    trashcan, OnMoveRight, OnMoveUp, OnMoveDown, OnMoveAll, OnRelease)

private:
    bool isSqueezed() const;
    void ScaleInto(const Engine::Rect& area);
    LevelEditor::Change CreateChange();

    LevelEditor::TrackClip unscaledClip;  ///< the stretch as it is; without points there is none
    Engine::Rect scaledSelection;         ///< where the player wants it
    bool isZeroHeight = false;            ///< too flat to be made higher or lower
};
