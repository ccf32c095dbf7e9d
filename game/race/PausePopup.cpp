/*
 * Freezes the application's clock while the popup exists. Open sets the time scale to 0 and
 * OnRemove sets it to 1, so resuming is nothing more than removing the popup.
 */
#include "game/race/PausePopup.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "game/race/GameMode.h"

using namespace Engine;

ENGINE_TYPE(PausePopup)

PausePopup& PausePopup::Open(GameMode& mode) {
    auto& popup = *Resources::Load<Template>("Menus/PausePopup")->Instantiate().Find<PausePopup>();
    popup.gameMode = mode;
    Application::Current().clock.timeScale = 0;
    return popup;
}

void PausePopup::OnFrame() {
    if (Keys::wentDown(Key::Escape)) OnClickedResume();
}

void PausePopup::OnRemove() {
    Application::Current().clock.timeScale = 1;
}

void PausePopup::OnClickedResume() {
    object().Remove();
}

void PausePopup::OnClickedRestart() {
    object().Remove();
    // The restart is handed in as input, the same way in which the player's controls reach the
    // mode.
    if (gameMode) gameMode->gameInput.SetRestart(true);
}

void PausePopup::OnClickedMainMenu() {
    if (gameMode) gameMode->ExitToMenu();
}
