#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Picture.h"
#include "game/backend/CancelableRequest.h"
#include "game/services/AvatarManager.h"

#include <vector>

/// Lets the player page through the pictures that he can have: the usual one, his present one, the one that
/// he has elsewhere, and those whose files he drags here. Whoever shows it confirms the choice with
/// UploadAvatar.
class AvatarChooser : public Engine::Component {
public:
    Engine::Ref<Engine::Picture> avatarImage;
    Engine::Ref<Engine::SceneObject> leftButton, rightButton;

    bool isDefaultAvatarSelected() const { return selectedAvatarId == 0; }
    void OnClickLeft() { SelectAvatarImage(selectedAvatarId + availableAvatars.size() - 1); }
    void OnClickRight() { SelectAvatarImage(selectedAvatarId + 1); }
    /// Makes the picture that shows the player's own.
    Engine::Promise<> UploadAvatar(Engine::Component& listener) const;

    void OnFrame() override;
    void OnShow() override;
    void OnHide() override;

    ENGINE_DESCRIBE(AvatarChooser, (Engine::Component), avatarImage, leftButton, rightButton, OnClickLeft,
                    OnClickRight)

private:
    void LoadSocialAvatar();
    void LoadFile(const std::string& file);
    void AddAvailableAvatar(const AvatarManager::Avatar& avatar);
    void SelectAvatarImage(size_t index);

    std::vector<AvatarManager::Avatar> availableAvatars;  ///< the usual one first
    size_t selectedAvatarId = 0;
    Engine::Ref<CancelableRequest> request;  ///< for pictures; none while the chooser is hidden
};
