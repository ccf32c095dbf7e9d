/*
 * Puts a player's picture or the default one into avatarImage. Answers may come late and out of
 * order, so wantedUserId holds the id asked for last, and an answer for another id is dropped.
 */
#include "game/menus/ProfilePicture.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Stats;

ENGINE_TYPE(ProfilePicture)

void ProfilePicture::LoadAvatar() {
    const auto& me = Service<ZarvoNet::GlobalSettings>().credential;
    // Nobody signed in and no picture chosen both give an empty id, which leads to the default
    // picture.
    LoadAvatar(me && UserDataManager::Get<Stats>().data.hasChosenProfilePicture ? me->userId : "");
}

void ProfilePicture::LoadAvatar(const std::string& userId, std::function<void()> onLoadDone) {
    if (userId.empty()) return UseDefaultAvatar();
    wantedUserId = userId;
    AvatarManager::GetAvatar(*this, userId)
        .Done(*this, [this, userId, onLoadDone](const AvatarManager::Avatar& avatar) {
            if (wantedUserId != userId) return;
            Show(avatar);
            if (onLoadDone) onLoadDone();
        });
}

void ProfilePicture::UseDefaultAvatar() {
    // Without this, an answer still under way would replace the default picture.
    wantedUserId.clear();
    Show(AvatarManager::defaultAvatar());
}

void ProfilePicture::Show(const AvatarManager::Avatar& avatar) {
    avatarImage->texture = isOpponent ? AvatarManager::PictureOfOpponent(avatar) : avatar.texture;
}
