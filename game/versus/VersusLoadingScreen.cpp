/*
 * Covers the search for an opponent and gives the waiting player a wheel to kick loose.
 * InitStandard puts the screen back to searching and may run again on the same one; OpponentFound
 * then fills in the other side. Clicks add to wheelForceMultiplier while OnFrame drains it, and at
 * 1 the wheel rolls off and ignores clicks until the next InitStandard.
 */
#include "game/versus/VersusLoadingScreen.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/records/Versus.h"
#include "game/services/AvatarManager.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(VersusLoadingScreen)

VersusLoadingScreen& VersusLoadingScreen::InitStandard() {
    const auto& me = Service<ZarvoNet::GlobalSettings>().credential;
    Show(*playerPicture, me ? me->userId : "");
    playerNameLabel->text = Service<ZarvoNet::GlobalSettings>().playerUsername();
    playerTrophyLabel->text =
        Format("{0}", UserDataManager::Get<ZarvoNet::Qrux::UserData::Versus>().data.trophies);
    opponentNameLabel->text.clear();
    opponentTrophyLabel->text = "???";
    SetFound(false);
    // Comes before the reset of the shift, which a shake or roll still running would go on
    // changing.
    StopAnimations(spinnerWheel->object());
    spinnerWheel->shift = {0, 0};
    wheelForceMultiplier = 0;
    isRolling = false;
    // Started by the first call only, so that later calls do not stack a second swing on the same
    // parts.
    if (!std::exchange(isFirstTimeInitialized, true)) {
        Animate(*this).Unscaled().Turn(*opponentWaitingForAvatar, {0, 0, 10}, 1, Ease::SineInOut).Swing();
        Animate(*this).Unscaled().Scale(*vsTextLabel, {1, 1.2f}, 1, Ease::SineInOut).Swing();
    }
    return *this;
}

void VersusLoadingScreen::Show(ProfilePicture& picture, const std::string& userId) {
    // Hidden until the avatar has loaded, and still hidden then if it is only the default one.
    picture.object().SetActive(false);
    picture.LoadAvatar(userId, [&picture] {
        const bool isChosen = picture.avatarImage->texture != AvatarManager::defaultAvatar().texture;
        picture.object().SetActive(isChosen);
    });
}

void VersusLoadingScreen::OpponentFound(const std::string& userId, const std::string& username) {
    Show(*opponentPicture, userId);
    opponentNameLabel->text = username;
    SetFound(true);
    Animate(*this).Unscaled().Scale(*opponentAvatar, {0, 1}, 0.5, Ease::BackOut);
}

void VersusLoadingScreen::SetFound(bool isFound) {
    foundGround->SetActive(isFound);
    opponentAvatar->SetActive(isFound);
    opponentWaitingForAvatar->SetActive(!isFound);
    lookingForOpponentLabel->text =
        Localisation::Text(isFound ? "Menus/Versus/OpponentFound" : "Menus/Versus/LookingForOpponent");
}

void VersusLoadingScreen::SetOpponentTrophyCount(int count) {
    // Counts up from 0: with 240 trophies, an eased share of 0.5 shows 120.
    Animate(*this).Unscaled().Run(0.5, Ease::SineInOut, [this, count](float share) {
        opponentTrophyLabel->text = Format("{0}", RoundToInt(share * static_cast<float>(count)));
    });
}

void VersusLoadingScreen::OnFrame() {
    LoadingCover::OnFrame();
    constexpr double lossPerSecond = 0.1;
    const double lost = lossPerSecond * Application::Current().clock.steadyFrameTime;
    wheelForceMultiplier = std::max(0.f, wheelForceMultiplier - static_cast<float>(lost));
}

void VersusLoadingScreen::OnClickWheelSpinner() {
    if (isRolling) return;
    // Five clicks in a second add 0.5 while OnFrame takes 0.1 away, so only quick clicking reaches
    // 1.
    wheelForceMultiplier = std::min(1.f, wheelForceMultiplier + 0.1f);
    if (wheelForceMultiplier < 1) {
        // At a force of 0.5 the wheel shakes by 20, with 20 vibrations.
        const int vibrations = static_cast<int>(wheelForceMultiplier * 40);
        Animate(*this).Unscaled().Shake(*spinnerWheel, &Rectangle::shift, Vector2(wheelForceMultiplier * 40),
                                        0.1, vibrations);
        return;
    }
    isRolling = true;
    // A shake still running would change the same shift as the roll.
    StopAnimations(spinnerWheel->object());
    Animate(*this).Unscaled().Run(1, Ease::Linear, [this](float share) {
        constexpr Vector2 way{1100, -180};  // off the screen, along its lower edge
        // Gathers speed sideways while it bounces downwards, and ends at the full 1100, -180.
        spinnerWheel->shift = way * Vector2(Apply(Ease::SineIn, share), Apply(Ease::BounceOut, share));
    });
}
