#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/SafeArea.h"

/// Holds all menus, and takes the player back when he presses the back key.
class MenuCanvas : public Engine::Component, public Engine::BackTarget {
public:
    static constexpr std::string_view templatePath = "Menu/MenuCanvas";

    Engine::Ref<Engine::SafeArea> safeArea;

    /// What the menus stand on.
    Engine::SceneObject& root() const { return safeArea->object(); }

    /// Menus that follow a race let it be seen behind them, out of focus.
    void BlurBehind(bool isBlurred);

    void OnBack() override { OnClickClose(); }
    void OnClickClose();

    ENGINE_DESCRIBE(MenuCanvas, (Engine::Component), safeArea, OnClickClose)
};
