#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Text.h"
#include "game/menus/Menu.h"

/// Where everything begins: from here the player goes to races and to all other screens.
class MainMenu : public Menu<MainMenu> {
public:
    Engine::Ref<Engine::Text> trackLabel;  ///< of the next race

    void BeforeEnter() override;
    void OnClickRace();
    void OnClickLocked();

    ENGINE_DESCRIBE(MainMenu, (Menu), trackLabel, OnClickRace, OnClickLocked)

private:
    Engine::Promise<> Race();

    std::string track;  ///< id of a level that comes with the game
};
