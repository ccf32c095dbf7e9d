#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/SafeArea.h"

/// Holds all menus.
class MenuCanvas : public Engine::Component {
public:
    static constexpr std::string_view templatePath = "Menu/MenuCanvas";

    Engine::Ref<Engine::SafeArea> safeArea;

    /// What the menus stand on.
    Engine::SceneObject& root() const { return safeArea->object(); }

    /// Menus that follow a race let it be seen behind them, out of focus.
    void BlurBehind(bool isBlurred);

    ENGINE_DESCRIBE(MenuCanvas, (Engine::Component), safeArea)
};
