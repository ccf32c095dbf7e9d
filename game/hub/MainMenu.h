#pragma once

#include "engine/ui/Text.h"
#include "game/menus/Menu.h"

class MainMenuTrophies;
class MainMenuVersusButton;

/// The hub: from here the player goes to races and to all other screens, and he comes back to it after each.
/// The TopBar over it tells who he is and what he owns; gear bags, offers, versus and events look after their
/// own places on it.
class MainMenu : public Menu<MainMenu> {
public:
    Engine::Ref<Engine::Text> trackLabel;                ///< comes next in the career
    Engine::Ref<Engine::Text> challengesCompletedLabel;  ///< how many of all in the career
    Engine::Ref<MainMenuTrophies> trophies;
    Engine::Ref<MainMenuVersusButton> versusButton;

    std::string localizedTitle() const override { return {}; }
    bool isMainMenu() const override { return true; }
    /// It comes together with the player's racer.
    bool isDoneLoading() const override;
    /// Shows how far the player has come. While he is here, another device may bring him on.
    void ShowProgress();
    void OnCreate() override;
    void BeforeEnter() override;
    void OnEnter() override;
    void OnFrame() override;

    void OnClickCareer();
    void OnClickTracks();
    void OnClickStore();

    ENGINE_DESCRIBE(MainMenu, (Menu), trackLabel, challengesCompletedLabel, trophies, versusButton,
                    OnClickCareer, OnClickTracks, OnClickStore)

private:
    /// Goes where a daily goal leads: "career", "versus" or "events".
    void Follow(std::string_view deeplink);
};
