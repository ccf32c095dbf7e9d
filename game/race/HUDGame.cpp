#include "game/race/HUDGame.h"

#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Ring.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Settings.h"
#include "game/career/CareerMode.h"
#include "game/career/HUDTrackChallengeToast.h"
#include "game/levels/Level.h"
#include "game/race/FpsCounter.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/HUDGameOpponentArrows.h"
#include "game/race/HUDVersus.h"
#include "game/race/RaceButtonHandler.h"
#include "game/services/Analytics.h"

using namespace Engine;

ENGINE_TYPE(HUDGame)

void HUDGame::ApplySettings(const Settings& settings) {
    raceButtonHandler->Init(settings.controlsCurrentLayout, settings.generalAutoThrottle);
}

void HUDGame::Show(GameMode& gameMode) {
    if (shownMode != &gameMode) versus->object().SetActive(false);
    shownMode = gameMode;
    ShowFinishHint(false);
    SetRestartButtonEnabled(gameMode.canRestart());
    SetPauseButtonEnabled(gameMode.pauseExitAction() != GameMode::PauseExitAction::None);
    const bool hasTouchScreen = Devices::hasTouchScreen();
    raceButtons->SetActive(hasTouchScreen);
    drivingHelp->SetActive(!hasTouchScreen && !hasDriven);
    const bool isCareer = gameMode.gameModeType() == GameMode::GameModeType::Career;
    missionParent->SetActive(isCareer);
    loginButton->SetActive(isCareer && !ZarvoNet::GlobalSettings::Current().isLoggedIn());
    gameMode.raceButtons = hasTouchScreen ? raceButtonHandler : nullptr;
    if (const Level* level = gameMode.gameCore.level)
        debugInfo->Show("Level", std::to_string(level->levelData().seed));
}

void HUDGame::ShowTutorialArrows(bool areShown) {
    const bool hasTouchScreen = Devices::hasTouchScreen();
    firstSteps->SetActive(areShown && !hasTouchScreen);
    drivingHelp->SetActive(!areShown && !hasTouchScreen && !hasDriven);
    raceButtons->ForEach<RaceButton>([&](RaceButton& button) {
        button.object().FindOrAdd<Ring>().SetEnabled(areShown && hasTouchScreen);
    });
}

void HUDGame::SetTransparent(bool isTransparent) {
    object().Find<CanvasGroup>()->alpha = isTransparent ? 0 : 1;
}

void HUDGame::SetPosition(int position, int total) {
    HUDStrip::SetPosition(position, total);
    for (HUDTrackChallengeToast* toast : trackChallengeToasts) toast->SetCurrentPlayerPosition(position);
}

void HUDGame::SetProgress(float share) {
    constexpr float shareToLearn = 0.1f;
    HUDStrip::SetProgress(share);
    if (hasDriven || share < shareToLearn) return;
    hasDriven = true;
    drivingHelp->SetActive(false);
}

void HUDGame::SetMissions(const CareerMode& careerMode) {
    HUDTrackChallengeToast::ShowTrack(trackChallengeToasts, careerMode, false);
}

void HUDGame::StartMissions() {
    loginButton->SetActive(false);
    for (HUDTrackChallengeToast* toast : trackChallengeToasts) toast->StartRace();
}

void HUDGame::SetTrackChallengesVisibility(bool isVisible) {
    missionParent->SetActive(isVisible);
}

void HUDGame::SetPauseButtonEnabled(bool isEnabled) {
    pauseButton->SetActive(isEnabled);
}

void HUDGame::SetRestartButtonEnabled(bool isEnabled) {
    restartButton->SetActive(isEnabled);
}

void HUDGame::AnimateRestartButton(bool isAnimated) {
    restartButton->Find<Animator>()->Set("IsAngry", isAnimated);
}

void HUDGame::ShowFinishHint(bool isShown) {
    finishHint->SetActive(isShown);
    AnimateRestartButton(isShown);
}

void HUDGame::ShowMidScreenText(const std::string& text, float seconds, float size) {
    SceneObject& label = midScreenText->object();
    CanvasGroup& group = *label.Find<CanvasGroup>();
    midScreenText->text = text;
    StopAnimations(label);
    Animate(*this)
        .Scale(label, {1.6f * size, size}, 0.2 * seconds, Ease::CubicOut)
        .With()
        .Change(group, &CanvasGroup::alpha, {0, 1}, 0.2 * seconds)
        .Wait(0.5 * seconds)
        .Change(group, &CanvasGroup::alpha, 0, 0.3 * seconds, Ease::QuadIn);
}

void HUDGame::OnClickRestart() {
    if (shownMode) shownMode->gameInput.SetRestart(true);
}

void HUDGame::OnClickPause() {
    if (shownMode) shownMode->gameInput.SetPause(true);
}

// The race stands still meanwhile. With an account that he had before, the player may be anywhere in the
// career, so he goes on in its menus.
void HUDGame::OnClickLogin() {
    if (!shownMode || shownMode->isExiting) return;
    shownMode->gameCore.isPaused = true;
    LoginPopup& login = *LoginPopup::Open();
    login.onLoggedIn = [this, &login](bool isNewAccount) {
        Analytics::Login("login_from_race", true, login.analyticsLoginMethod);
        loginButton->SetActive(false);
        const auto* race = dynamic_cast<CareerMode*>(shownMode.get());
        const auto& steps = UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career;
        if (isNewAccount ||
            (race && steps.IsBeginning(race->currentPlayingZoneNumber, race->zoneTrackNumber)))
            return;
        shownMode->isExiting = true;
        LoginPopup::ReloadMainMenu();
    };
    login.onClose = [mode = shownMode] {
        if (!mode || mode->isExiting) return;
        mode->gameCore.isPaused = false;
        ZarvoNet::GlobalSettings::Current().isSyncingAllowed = false;  // as in every race
    };
}

void HUDGame::OnClickGameTools() {
    HUD::ShowTools();
}
