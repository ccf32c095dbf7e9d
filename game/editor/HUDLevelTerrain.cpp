/*
 * Looks for the steps in the selected stretch in each late frame and lays a knob over the middle
 * of each. Level takes the clicks and finds its step in the list of the latest late frame, by the
 * index of the knob. Drags go through below() to whatever lies under the knob.
 */
#include "game/editor/HUDLevelTerrain.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDLevelView.h"
#include "game/editor/LevelTerrain.h"

using namespace Engine;
using LevelEditor::Editor;

namespace LevelTerrain = LevelEditor::LevelTerrain;

ENGINE_TYPE(HUDLevelTerrain)

void HUDLevelTerrain::OnLateFrame() {
    cliffs.clear();
    if (editor().selection.hasSelection())
        cliffs = LevelTerrain::FindCliffs(editor().intermediateTrackData(), editor().selection.area());
    // Knob i stands for step i in every frame, so the index caught here stays right. With one knob
    // and three steps two more are made; later spare ones are only hidden.
    while (handles.size() < cliffs.size()) {
        handles.push_back(handle->Instantiate(&object()).Find<EditorKnob>());
        handles.back()->onClick.Add(*this, [this, i = handles.size() - 1] { Level(i); });
    }
    for (size_t i = 0; i < handles.size(); ++i) {
        handles[i]->object().SetActive(i < cliffs.size());
        if (i >= cliffs.size()) continue;
        const auto& [left, right] = cliffs[i];
        handles[i]->PlaceAt(editor().ToHUD((left.position + right.position) / 2.0f));
        // The arrow shows which way the ground behind the step will go.
        const float direction = left.position.y > right.position.y ? 1.0f : -1.0f;
        handles[i]->object().FindChild("Icon")->transform.SetLocalScale({1, direction, 1});
    }
}

DragTarget& HUDLevelTerrain::below() const {
    // A current tool that takes drags itself goes before the board. Without a tool the cast gives
    // null, too, and the board gets the drag.
    if (auto* tool = dynamic_cast<DragTarget*>(editor().currentTool())) return *tool;
    return *editor().overlay->board->object().Find<HUDLevelView>();
}

void HUDLevelTerrain::Level(size_t index) {
    const auto& [left, right] = cliffs.at(index);
    if (editor().Do(LevelTerrain::LevelPoints(editor().trackData(), left, right)))
        editor().Select(editor().selection.left(), editor().selection.right());  // its tool takes it anew
}
