#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/menus/ProfilePicture.h"

/// Who the player is, in a corner of the main menu.
class PlayerMiniProfile : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> nameAndLevel, loginButton;  ///< one of them shows
    Engine::Ref<Engine::Text> playerNameText, playerLevelText;
    Engine::Ref<Engine::ProgressBar> levelProgressSlider;
    Engine::Ref<ProfilePicture> profilePicture;

    void Init(std::string playerName, int level, float levelProgress);

    void OnFrame() override;
    void OnClickAvatar();   ///< to choose another picture
    void OnClickProfile();  ///< to see all that he has done
    void OnClickLogin();

    ENGINE_DESCRIBE(PlayerMiniProfile, (Engine::Component), nameAndLevel, loginButton, playerNameText,
                    playerLevelText, levelProgressSlider, profilePicture, OnClickAvatar, OnClickProfile,
                    OnClickLogin)
};
