#include "game/play/PausePopup.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/career/CareerMode.h"
#include "game/career/HUDTrackChallengeToast.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/missions/MissionManager.h"
#include "game/options/OptionsPopup.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

ENGINE_TYPE(PausePopup)

void PausePopup::Init(GameMode& mode) {
    gameMode = mode;
    const auto& meta = mode.gameCore.level->levelData().meta;
    title->text = meta && !meta->name.empty() ? meta->name : Localisation::Text("Menus/Pause/Title");
    menuLabel->SetTerm(mode.menuTerm());
    const auto* career = dynamic_cast<const CareerMode*>(&mode);
    challengeList->SetActive(career && !MissionManager::currentTrack().challenges.empty());
    if (career) HUDTrackChallengeToast::ShowTrack(trackChallengeToasts, *career, true);
}

void PausePopup::BeforeEnter() {
    Application::Current().clock.timeScale = 0;
}

// What the player has changed in the options holds at once.
void PausePopup::OnLeave() {
    Application::Current().clock.timeScale = 1;
    if (gameMode && !gameMode->isExiting && HUD::isShowingGame())
        HUD::game().ApplySettings(UserDataManager::Get<Settings>().data);
}

void PausePopup::OnRemove() {
    Popup::OnRemove();
    Application::Current().clock.timeScale = 1;
}

void PausePopup::OnClickedRestart() {
    Close();
    if (gameMode) gameMode->gameInput.SetRestart(true);
}

void PausePopup::OnClickedMainMenu() {
    Close();
    if (gameMode) gameMode->ExitToMenu();
}

void PausePopup::OnClickedOptions() {
    OptionsPopup::Open()->Init();
}
