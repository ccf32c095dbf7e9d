/*
 * Ties an avatar chooser to a confirm button and a callback for whoever opens the popup. The
 * callback runs after a successful upload, just before the popup closes.
 */
#pragma once

#include "engine/ui/Control.h"
#include "game/account/AvatarChooser.h"
#include "game/menus/Popup.h"

#include <functional>

/// Where the player chooses his picture.
class ChangeAvatarPopup : public Popup<ChangeAvatarPopup> {
public:
    Engine::Ref<AvatarChooser> avatarChooser;
    Engine::Ref<Engine::Button> confirmButton;

    void Init(std::function<void()> whenChanged) { onAvatarChanged = std::move(whenChanged); }
    void OnClickConfirm();

    ENGINE_DESCRIBE(ChangeAvatarPopup, (Popup), avatarChooser, confirmButton, OnClickConfirm)

private:
    std::function<void()> onAvatarChanged;
};
