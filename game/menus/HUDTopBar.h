#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

#include <functional>

/// The bar over the screens of the player's own tracks and over their editor: a button that leads home or
/// back, and what he owns. HUD::topbar() gives it.
class HUDTopBar : public Engine::Component {
public:
    enum class Mode { Menu, Editor };
    enum class Icon { Home, Back };

    Engine::Ref<Engine::SceneObject> menuRoot;    ///< shows over menus
    Engine::Ref<Engine::SceneObject> editorRoot;  ///< for what the editor adds
    Engine::Ref<Engine::Picture> homeIcon;
    Engine::Ref<Engine::Text> titleLabel;

    /// Says where the home button leads; without an action it closes what is open.
    void Show(Mode newMode, std::function<void()> whenHome = {});
    void Hide();
    bool isVisible() const { return object().isActiveItself(); }
    bool hasHomeButtonAction() const { return onHomeButton != nullptr; }
    /// Menus with a parent have a way back, others one home.
    void SetIcon(Icon newIcon);

    void OnFrame() override;
    void OnClickHome();

    ENGINE_DESCRIBE(HUDTopBar, (Engine::Component), menuRoot, editorRoot, homeIcon, titleLabel, OnClickHome)

private:
    std::function<void()> onHomeButton;
    Icon icon = Icon::Home;
};
