/*
 * Fills the small player profile and leads its clicks to other popups. Init sets the texts, slider
 * and picture when called, while OnFrame asks for the login state in each frame and shows either
 * name and level or the login button.
 */
#include "game/menus/hub/PlayerMiniProfile.h"

#include "engine/data/Type.h"
#include "game/backend/GlobalSettings.h"
#include "game/menus/hub/ChangeAvatarPopup.h"
#include "game/menus/hub/HUDProfile.h"
#include "game/menus/hub/LoginPopup.h"

ENGINE_TYPE(PlayerMiniProfile)

void PlayerMiniProfile::Init(std::string playerName, int level, float levelProgress) {
    playerNameText->text = std::move(playerName);
    playerLevelText->text = std::to_string(level);
    levelProgressSlider->value = levelProgress;
    profilePicture->LoadAvatar();
}

void PlayerMiniProfile::OnFrame() {
    const bool isLoggedIn = ZarvoNet::GlobalSettings::Current().isLoggedIn();
    nameAndLevel->SetActive(isLoggedIn);
    loginButton->SetActive(!isLoggedIn);
}

void PlayerMiniProfile::OnClickProfile() {
    HUDProfile::Open()->Setup("");
}

void PlayerMiniProfile::OnClickAvatar() {
    // The callback captures the picture and not this, and tests it before use, as it runs later.
    ChangeAvatarPopup::Open()->Init([picture = profilePicture] {
        if (picture) picture->LoadAvatar();
    });
}

void PlayerMiniProfile::OnClickLogin() {
    LoginPopup::Open()->onLoggedIn = [](bool isNewAccount) {
        if (!isNewAccount) LoginPopup::ReloadMainMenu();
    };
}
