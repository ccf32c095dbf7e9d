/*
 * Shows the player's name, level and picture, or a login button in their place, and leads to his
 * profile, avatar and login. Init sets the values, while the login state is asked anew in each
 * frame, so signing in shows without another Init.
 */
#include "game/hub/PlayerMiniProfile.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/account/ChangeAvatarPopup.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/hub/HUDProfile.h"

ENGINE_TYPE(PlayerMiniProfile)

void PlayerMiniProfile::Init(std::string playerName, int level, float levelProgress) {
    playerNameText->text = std::move(playerName);
    playerLevelText->text = std::to_string(level);
    levelProgressSlider->value = levelProgress;
    profilePicture->LoadAvatar();
}

void PlayerMiniProfile::OnFrame() {
    const bool isLoggedIn = Engine::Service<ZarvoNet::GlobalSettings>().isLoggedIn();
    nameAndLevel->SetActive(isLoggedIn);
    loginButton->SetActive(!isLoggedIn);
}

void PlayerMiniProfile::OnClickProfile() {
    // The empty id stands for the player's own profile.
    HUDProfile::Open()->Setup("");
}

// Pictures are kept with accounts.
void PlayerMiniProfile::OnClickAvatar() {
    LoginPopup::SignInFor([picture = profilePicture] {
        ChangeAvatarPopup::Open()->Init([picture] {
            // The picture is held by its own Ref and checked, since it may be gone by the time an
            // avatar is chosen.
            if (picture) picture->LoadAvatar();
        });
    });
}

void PlayerMiniProfile::OnClickLogin() {
    LoginPopup::SignInFor([] {});
}
