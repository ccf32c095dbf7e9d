#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/menus/hub/HUDProfile.h"

#include <functional>
#include <string>

/// The bar over the screens of the player's own tracks and over their editor: a button that leads home or
/// back, what he owns, and a rider's profile that unfolds below it. HUD::topbar() gives it.
class HUDTopBar : public Engine::Component {
public:
    enum class Mode { Menu, Editor };
    enum class View { None, Profile };
    enum class Icon { Home, Back };

    Engine::Ref<Engine::SceneObject> menuRoot;    ///< shows over menus
    Engine::Ref<Engine::SceneObject> editorRoot;  ///< for what the editor adds
    Engine::Ref<Engine::Picture> homeIcon;
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<HUDProfile> profileView;

    /// Says where the home button leads; without an action it closes what is open.
    void Show(Mode newMode, std::function<void()> whenHome = {});
    void Hide();
    bool isVisible() const { return object().isActiveItself(); }
    bool hasHomeButtonAction() const { return onHomeButton != nullptr; }
    /// Menus with a parent have a way back, others one home.
    void SetIcon(Icon newIcon);

    View view() const { return openView; }
    void SetView(View newView);
    /// Of another player, or with an empty id the player's own.
    void ShowProfile(const std::string& userId);
    void ShowProfileTracks(const std::string& userId);

    void OnFrame() override;
    void OnClickHome();

    ENGINE_DESCRIBE(HUDTopBar, (Engine::Component), menuRoot, editorRoot, homeIcon, titleLabel, profileView,
                    OnClickHome)

private:
    void ShowIcon();

    std::function<void()> onHomeButton;
    View openView = View::None;
    Icon icon = Icon::Home;
};
