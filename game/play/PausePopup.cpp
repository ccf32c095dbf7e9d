/*
 * Stops the game clock while the pause is open and hands the player's choice to the PlayMode that
 * opened it. Init sets the texts, lets the mode add to the popup through OnHalt and then sets the
 * time scale to 0; leaving or removing the popup sets it back to 1.
 */
#include "game/play/PausePopup.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/options/OptionsPopup.h"
#include "game/play/PlayMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

ENGINE_TYPE(PausePopup)

void PausePopup::Init(PlayMode& mode) {
    playMode = mode;
    const auto& meta = mode.gameCore.level->levelData().meta;
    // A level without meta, or with an empty name, gets the general pause title.
    title->text = meta && !meta->name.empty() ? meta->name : Localisation::Text("Menus/Pause/Title");
    menuLabel->SetTerm(mode.menuTerm());
    mode.OnHalt(*this);
    Application::Current().clock.timeScale = 0;  // not a step later, or he might ride through the finish
}

// The time of a match runs out meanwhile.
void PausePopup::OnFrame() {
    restartButton->isInteractable = playMode && playMode->mayRestart();
}

// What the player has changed in the options holds at once.
void PausePopup::OnLeave() {
    Application::Current().clock.timeScale = 1;
    if (playMode && !playMode->isExiting && HUD::isShowingGame())
        HUD::game().ApplySettings(UserDataManager::Get<Settings>().data);
}

void PausePopup::OnRemove() {
    Popup::OnRemove();
    // PlayMode removes the popup's canvas directly when a race is left, so time is set going here,
    // too.
    Application::Current().clock.timeScale = 1;
}

void PausePopup::OnClickedRestart() {
    Close();
    if (playMode) playMode->gameInput.SetRestart(true);
}

void PausePopup::OnClickedMainMenu() {
    Close();
    if (playMode) playMode->ExitToMenu();
}

void PausePopup::OnClickedOptions() {
    OptionsPopup::Open()->Init();
}
