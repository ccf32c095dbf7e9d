#pragma once

#include "engine/ui/Control.h"
#include "game/race/BoundKeys.h"

/// Binds another key to an action of a race: the one that the player presses next. Until then it is out of
/// use.
class RebindButton : public Engine::Control {
public:
    Engine::Ref<BoundKeys> keys;  ///< of the action

    void OnFrame() override;
    void OnClick(const Engine::PointerEvent& event) override;

    ENGINE_DESCRIBE(RebindButton, (Engine::Control), keys)
};
