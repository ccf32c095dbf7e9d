#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

#include <functional>

/// A bar over races and their editor: a button that leads home or back, and what stands beside it.
class HUDTopBar : public Engine::Component {
public:
    static constexpr std::string_view templatePath = "HUD/HUDTopBar";

    enum class Mode { Menu, Editor };
    enum class Icon { Home, Back };

    Engine::Ref<Engine::SceneObject> menuRoot;    ///< shows over menus
    Engine::Ref<Engine::SceneObject> editorRoot;  ///< for what the editor adds
    Engine::Ref<Engine::Picture> homeIcon;
    Engine::Ref<Engine::Text> titleLabel;

    /// Says where the home button leads; without an action it closes what is open.
    void Show(Mode newMode, std::function<void()> whenHome = {});
    void Hide();
    static bool isShowing();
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
