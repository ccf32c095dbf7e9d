/*
 * Uploads the chosen picture with the confirm button locked, so that a second click starts no
 * second upload. A failure unlocks it and leaves the popup open for another try.
 */
#include "game/account/ChangeAvatarPopup.h"

#include "engine/data/Type.h"
#include "game/menus/GenericErrorPopup.h"

ENGINE_TYPE(ChangeAvatarPopup)

void ChangeAvatarPopup::OnClickConfirm() {
    confirmButton->isInteractable = false;
    const auto upload = avatarChooser->UploadAvatar(*this);
    upload.Done(*this, [this] {
        if (onAvatarChanged) onAvatarChanged();
        Close();
    });
    upload.Fail(*this, [this](const Engine::Failure& failure) {
        confirmButton->isInteractable = true;
        GenericErrorPopup::Open()->Init(failure);
    });
}
