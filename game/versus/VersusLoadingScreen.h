#pragma once

#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/menus/LoadingCover.h"
#include "game/menus/ProfilePicture.h"

#include <string>

/// Covers the search for an opponent in versus. Who waits can play with the wheel.
class VersusLoadingScreen : public LoadingCover<VersusLoadingScreen> {
public:
    static constexpr std::string_view templatePath = "Menu/VersusLoadingScreen";

    Engine::Ref<Engine::SceneObject> foundGround;  ///< lies over the opponent's side when he is found
    Engine::Ref<ProfilePicture> playerPicture, opponentPicture;  ///< only of who has chosen one
    Engine::Ref<Engine::Text> playerNameLabel, playerTrophyLabel;
    Engine::Ref<Engine::Text> opponentNameLabel, opponentTrophyLabel;
    Engine::Ref<Engine::Text> lookingForOpponentLabel;
    Engine::Ref<Engine::SceneObject> vsTextLabel;
    Engine::Ref<Engine::SceneObject> opponentAvatar;            ///< when he is found
    Engine::Ref<Engine::SceneObject> opponentWaitingForAvatar;  ///< until then
    Engine::Ref<Engine::SceneObject> versusCancelButton;
    Engine::Ref<Engine::Rectangle> spinnerWheel;

    VersusLoadingScreen& InitStandard();
    void OpponentFound(const std::string& userId, const std::string& username);
    void SetOpponentTrophyCount(int count);
    void SetEnableCancelButton(bool isEnabled) { versusCancelButton->SetActive(isEnabled); }
    /// Some quick taps, and the wheel rolls away.
    void OnClickWheelSpinner();

    void OnFrame() override;

    ENGINE_DESCRIBE(VersusLoadingScreen, (LoadingCover), foundGround, playerPicture, opponentPicture,
                    playerNameLabel, playerTrophyLabel, opponentNameLabel, opponentTrophyLabel,
                    lookingForOpponentLabel, vsTextLabel, opponentAvatar, opponentWaitingForAvatar,
                    versusCancelButton, spinnerWheel, OnClickWheelSpinner)

private:
    void SetFound(bool isFound);
    static void Show(ProfilePicture& picture, const std::string& userId);

    bool isFirstTimeInitialized = false;
    bool isRolling = false;
    float wheelForceMultiplier = 0;  ///< 0 to 1
};
