#pragma once

#include "engine/ui/Picture.h"
#include "game/services/AvatarManager.h"

#include <functional>

/// Shows the picture of a player.
class ProfilePicture : public Engine::Component {
public:
    Engine::Ref<Engine::Picture> avatarImage;
    bool isOpponent = false;  ///< he stands beside the player, and looks like somebody else

    /// The picture of who is signed in, if he has chosen one.
    void LoadAvatar();
    /// Any player's. An empty id stands for one who has chosen none. The function hears when the picture
    /// shows; it does not when the picture cannot be had, or when somebody else's is wanted by then.
    void LoadAvatar(const std::string& userId, std::function<void()> onLoadDone = {});
    void UseDefaultAvatar();

    ENGINE_DESCRIBE(ProfilePicture, (Engine::Component), avatarImage, isOpponent)

private:
    void Show(const AvatarManager::Avatar& avatar);

    std::string wantedUserId;
};
