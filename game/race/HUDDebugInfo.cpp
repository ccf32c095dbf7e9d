/*
 * Keeps one row per label and rewrites its value on later calls.
 */
#include "game/race/HUDDebugInfo.h"

#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"

using namespace Engine;

ENGINE_TYPE(HUDDebugInfo)

void HUDDebugInfo::Show(const std::string& label, const std::string& value) {
    // A new label inserts an empty reference here, and filling it through this alias stores the
    // row in the map.
    Ref<SceneObject>& row = fields[label];
    if (!row) {
        row = Resources::Load<Template>("HUD/HUDDebugInfoField")->Instantiate(&object());
        row->FindChild("Label")->Find<Text>()->text = label;
    }
    row->FindChild("Value")->Find<Text>()->text = value;
}
