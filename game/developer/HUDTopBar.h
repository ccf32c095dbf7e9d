#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/menus/HomeButton.h"
#include "game/menus/ProfilePicture.h"

#include <functional>

/// A bar over races and their editor: a button that leads home or back, who plays and what he owns, and ways
/// to his outfit and the settings. Help, chat and profiles wait behind it; this build keeps them closed.
class HUDTopBar : public HomeButton, public Engine::BackTarget {
public:
    static constexpr std::string_view templatePath = "HUD/HUDTopBar";

    enum class Mode { Menu, Editor };
    enum class View { None, Settings, Chat };  ///< the panel that is folded out

    Engine::Ref<Engine::SceneObject> menuRoot;    ///< shows over menus
    Engine::Ref<Engine::SceneObject> editorRoot;  ///< for what the editor adds
    Engine::Ref<Engine::SceneObject> settingsPanel, chatPanel;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Picture> homeIcon;
    Engine::Ref<Engine::Text> titleLabel, userNameLabel;
    Engine::Ref<Engine::ProgressBar> xpBar;
    Engine::Ref<ProfilePicture> profilePicture;

    /// Says where the home button leads; without an action it closes what is open.
    void Show(Mode newMode, std::function<void()> whenHome = {});
    void Hide();
    static bool isShowing();
    Mode mode() const { return shownMode; }
    void SetMode(Mode newMode);
    View view() const { return shownView; }
    void SetView(View newView);
    void EnableInput(bool isOn) { canvasGroup->isInteractable = isOn; }

    void OnClickHome();
    void OnBack() override { OnClickHome(); }
    void SetIcon(Icon newIcon) override;

    // Of a player, or with an empty id the player's own.
    static void ShowProfile(const std::string& userId);
    static void ShowProfileTracks(const std::string& userId);

    void OnCreate() override;
    void OnFrame() override;

    void OnClickSettings() { Toggle(View::Settings); }
    void OnClickOptions();  ///< in the panel
    void OnClickShop();     ///< what the rider wears
    void OnClickChat();
    void OnClickPlayerAvatar() { ShowProfile(""); }
    void OnClickHelp();

    ENGINE_DESCRIBE(HUDTopBar, (Engine::Component), menuRoot, editorRoot, settingsPanel, chatPanel,
                    canvasGroup, homeIcon, titleLabel, userNameLabel, xpBar, profilePicture, OnClickHome,
                    OnClickSettings, OnClickOptions, OnClickShop, OnClickChat, OnClickPlayerAvatar,
                    OnClickHelp)

private:
    void Toggle(View panel) { SetView(shownView == panel ? View::None : panel); }
    void CountUpXP();

    std::function<void()> onHomeButton;
    Icon icon = Icon::Home;
    Mode shownMode = Mode::Menu;
    View shownView = View::None;
};
