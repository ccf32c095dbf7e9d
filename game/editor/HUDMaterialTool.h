#pragma once

#include "game/editor/EditorTool.h"

/// Gives the selected stretch another surface.
class HUDMaterialTool : public LevelEditor::EditorTool {
public:
    /// Its buttons are always there, since only they lie on the screen while the player paints.
    void Show(bool /*isShown*/) override {}

    void OnClickedDirtButton() { SetMaterialOnTrack(TrackMaterial::Dirt); }
    void OnClickedSandButton() { SetMaterialOnTrack(TrackMaterial::Sand); }
    void OnClickedMudButton() { SetMaterialOnTrack(TrackMaterial::Mud); }

    ENGINE_DESCRIBE(HUDMaterialTool, (EditorTool), OnClickedDirtButton, OnClickedSandButton,
                    OnClickedMudButton)

private:
    void SetMaterialOnTrack(TrackMaterial material);
};
