/*
 * Cuts the selected stretch out of the track, gives its points the chosen surface and hands it to
 * the editor as one change.
 */
#include "game/editor/HUDMaterialTool.h"

#include "engine/data/Type.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"

using namespace LevelEditor;

ENGINE_TYPE(HUDMaterialTool)

void HUDMaterialTool::SetMaterialOnTrack(TrackMaterial material) {
    if (!selection().hasSelection() || !editor().overlay->inputEnabled()) return;
    Change change;
    // The loop below compares i + 1 with the size, as size() - 1 would wrap around for a clip
    // without points.
    change.clipAfter = TrackClip::CreateFromTrack(trackData(), selection().area());
    change.areaBefore = change.clipAfter.selectedArea;
    // The last point says what lies behind the stretch.
    for (size_t i = 0; i + 1 < change.clipAfter.trackPoints.size(); ++i)
        change.clipAfter.trackPoints[i]->material = material;
    editor().Do(std::move(change));
}
