/*
 * Declares a popup of two texts and one button, with three ways to fill it.
 */
#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Text.h"
#include "game/menus/MenuButton.h"
#include "game/menus/Popup.h"

#include <functional>
#include <string>

/// Tells the player that something did not work. Texts are shown as they are.
class GenericErrorPopup : public Popup<GenericErrorPopup> {
public:
    using Action = std::function<void()>;

    Engine::Ref<Engine::Text> title, details;
    Engine::Ref<MenuButton> button;

    void Init(std::string titleText, std::string detailsText, Action whenClosed = {});
    // Here whenClosed has to be given, even if it is empty.
    void Init(std::string titleText, std::string detailsText, const std::string& buttonText,
              Action whenClosed);
    // Takes heading and details from the failure, so the caller needs no texts.
    void Init(const Engine::Failure& error, Action whenClosed = {});

    ENGINE_DESCRIBE(GenericErrorPopup, (Popup), title, details, button)
};
