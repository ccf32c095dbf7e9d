#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Texture.h"

#include <memory>
#include <string>

/// The pictures of all players. They are kept in memory and in files, and fetched anew after some hours.
namespace AvatarManager {

struct Avatar {
    std::shared_ptr<Engine::Texture> texture;
    bool hasChosenAvatar = false;  ///< else it is the one of those who have chosen none
};

Avatar defaultAvatar();
/// What the player sees of an opponent: without a picture of his own he does not look like the player.
std::shared_ptr<Engine::Texture> PictureOfOpponent(const Avatar& avatar);

/// Any player's picture. Rejected when it cannot be had; the next who asks then gets what is known of it.
Engine::Promise<Avatar> GetAvatar(Engine::Component& listener, std::string userId);

// These change the picture of who is signed in.

Engine::Promise<> UploadAvatar(Engine::Component& listener, std::shared_ptr<Engine::Texture> texture);
Engine::Promise<> ClearAvatar(Engine::Component& listener);

/// The middle of a picture that he has in a file, small enough to be uploaded. Rejected when the file is
/// none.
Engine::Promise<Avatar> ReadPicture(Engine::Component& listener, std::string file);

/// The one that the player has at the service by which his device knows him. Rejected when there is none.
Engine::Promise<Avatar> GetSocialAvatar(Engine::Component& listener);

}  // namespace AvatarManager
