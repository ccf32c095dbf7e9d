#include "game/play/RestartKey.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Rectangle.h"
#include "game/race/PlayerInput.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(RestartKey)

void RestartKey::OnFrame() {
    if (std::ranges::none_of(Service<PlayerInput>().restart.bindings, &Binding::wentDown)) return;
    const auto corners = object().Find<Rectangle>()->worldCorners();
    const Camera& viewer = *object().FindInParents<Canvas>()->viewer();
    const Graphic* met = EventSystem::Find(Vector2(viewer.WorldToScreen((corners[0] + corners[2]) / 2.f)));
    auto* button = object().Find<Button>();
    if (!Service<EventSystem>().isOff() && met && met->object().FindInParents<Control>() == button)
        button->OnClick({});
}
