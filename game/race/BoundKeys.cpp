/*
 * Shows the keys bound to one action as a row of child objects. The names are gathered anew in
 * each frame, so a new binding or another device shows up by itself, but the children are rebuilt
 * only when the names differ from those shown.
 */
#include "game/race/BoundKeys.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"
#include "game/race/ButtonNames.h"
#include "game/race/PlayerInput.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(BoundKeys)

void BoundKeys::OnFrame() {
    constexpr size_t mostKeys = 2;
    std::vector<std::string> keys;
    for (const Binding& binding : Service<PlayerInput>().Find(action).bindings) {
        const std::string name = ButtonNames::Of(binding);  // a stick and a pad have the same directions
        if (ButtonNames::IsAtHand(binding) && !std::ranges::count(keys, name)) keys.push_back(name);
    }
    // Drops from the front: of Up, W and Space, bound in this order, W and Space stay.
    if (keys.size() > mostKeys) keys.erase(keys.begin(), keys.end() - mostKeys);
    if (keys == shown) return;
    shown = keys;
    object().RemoveChildren();
    for (const std::string& key : keys)
        Resources::Load<Template>("Interface/Key")->Instantiate(&object()).FindInChildren<Text>()->text = key;
}
