#pragma once

#include "engine/core/Component.h"

/// A button over the menus that leads home or back, as the back key then does as well. There is one while a
/// bar with it shows.
class HomeButton : public Engine::Component {
public:
    enum class Icon { Home, Back };

    /// Whether it leads somewhere else than the menu's own way back.
    virtual bool hasHomeButtonAction() const = 0;
    virtual void OnClickHome() = 0;
    /// Menus with a parent have a way back, others one home.
    virtual void SetIcon(Icon newIcon) = 0;
};
