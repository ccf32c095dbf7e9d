#pragma once

#include "engine/data/Service.h"
#include "game/menus/Menu.h"
#include "game/menus/MenuCanvas.h"

/// A menu that follows a race and goes with it. The race is seen behind it, out of focus.
template <class T>
class AfterRaceMenu : public BareMenu<T> {
public:
    bool endsRace() const override { return true; }
    void OnShow() override { Engine::Service<MenuCanvas>().BlurBehind(true); }
    void OnHide() override { Engine::Service<MenuCanvas>().BlurBehind(false); }

    ENGINE_DESCRIBE(AfterRaceMenu, (BareMenu<T>))
};
