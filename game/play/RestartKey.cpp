#include "game/play/RestartKey.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/race/PlayerInput.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(RestartKey)

void RestartKey::OnFrame() {
    if (std::ranges::none_of(Service<PlayerInput>().restart.bindings, &Binding::wentDown)) return;
    auto& button = *object().Find<Button>();
    if (!Service<EventSystem>().isOff() && button.isInReach()) button.OnClick({});
}
