#pragma once

#include "game/menus/Menu.h"

/// Where everything begins: from here the player goes to races and to all other screens.
class MainMenu : public Menu<MainMenu> {
public:
    void BeforeEnter() override { allowChildMenus = true; }

    ENGINE_DESCRIBE(MainMenu, (Menu))
};
