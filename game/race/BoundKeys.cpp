#include "game/race/BoundKeys.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"
#include "game/race/PlayerInput.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(BoundKeys)

namespace {

constexpr size_t mostKeys = 2;

// Most keys are called alike everywhere.
std::string WordOn(Key key) {
    const std::string name(NameOf(key)), word = Localisation::Text("HUD/Key/" + name);
    return word.empty() ? name : word;
}

}  // namespace

void BoundKeys::OnFrame() {
    const std::vector<Binding>& bindings = Service<PlayerInput>().Find(action).bindings;
    if (bindings == shown) return;
    shown = bindings;
    object().RemoveChildren();
    std::vector<std::string> keys;
    for (const Binding& binding : bindings)
        if (const Key* key = std::get_if<Key>(&binding.source)) keys.push_back(WordOn(*key));
    for (size_t i = keys.size() - std::min(keys.size(), mostKeys); i < keys.size(); ++i)
        Resources::Load<Template>("Interface/Key")->Instantiate(&object()).FindInChildren<Text>()->text =
            keys[i];
}
