#pragma once

#include "engine/core/Component.h"

/// A button over the menus that leads home or back. There is one while a bar with it shows.
class HomeButton : public Engine::Component {
public:
    enum class Icon { Home, Back };

    /// Menus with a parent have a way back, others one home.
    virtual void SetIcon(Icon newIcon) = 0;
};
