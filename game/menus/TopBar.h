#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Text.h"
#include "game/menus/Menu.h"

/// Lies over the menus. Over the main menu it has a view of its own; over any other one that wants it stand
/// the way back, the menu's title, and the wallet or ways to other screens (Menu::showsWallet). What else its
/// template "Menu/Widgets/TopBar" shows belongs to the HubBar.
class TopBar : public Engine::Component {
public:
    Engine::Ref<Engine::Animator> animator;
    Engine::Ref<Engine::CanvasGroup> group;
    Engine::Ref<Engine::SceneObject> mainMenuRoot, subMenuRoot;  ///< one of them shows
    Engine::Ref<Engine::Text> menuTitleLabel;
    Engine::Ref<Engine::SceneObject> wallet, ways;  ///< one of them stands beside the title

    Engine::Event<const Menu<>&> onShow;  ///< it is about to show what this menu wants

    /// None before it was first switched on.
    static TopBar* instance();
    /// Races switch it off.
    static bool isActive();
    static void SetActive(bool isActive);

    /// Lies over a menu from now on, as that one wants it; hides when it wants no bar.
    void Show(Menu<>& menu);
    /// Shows anew what the menu below it wants.
    void Update();
    void Hide();

    void OnCreate() override { Hide(); }
    void OnFrame() override;
    void OnClickClose();

    ENGINE_DESCRIBE(TopBar, (Engine::Component), animator, group, mainMenuRoot, subMenuRoot, menuTitleLabel,
                    wallet, ways, OnClickClose)

private:
    void SetShown(bool isShown);

    Engine::Ref<Menu<>> menuBelow;  ///< none while it is hidden
};
