/*
 * Runs the overlay for watching races. Setup binds it to a mode and hands that mode's camera to
 * the controls that are wanted; OnFrame then follows whichever player the camera watches. Clicks
 * on restart and back become requests in the mode's input, and back asks for a pause.
 */
#include "game/race/HUDSpectator.h"

#include "engine/data/Type.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/HUDSpectatorCameraControls.h"
#include "game/race/HUDSpectatorNetworkedGame.h"
#include "game/race/HUDSpectatorTournament.h"
#include "game/race/HudInputDevice.h"
#include "game/race/RaceCamera.h"

using namespace Engine;
using namespace Utils::RaceTimeUtil;

ENGINE_TYPE(HUDSpectator)

void HUDSpectator::Setup(GameMode& gameMode, bool showCameraControls, bool isNetworked) {
    mode = gameMode;
    toolsButton->SetActive(*HUDDebugInfo::shouldShow);
    cameraControls->object().SetActive(showCameraControls);
    networkedGame->object().SetActive(isNetworked);
    if (isNetworked) networkedGame->Init(*gameMode.gameCore.raceCamera);
    if (!showCameraControls) return;
    cameraControls->Init(*gameMode.gameCore.raceCamera);
    // Picks the lead camera as a click would, which has to wait until Init has passed on the
    // camera.
    cameraControls->OnClickCameraLead();
}

void HUDSpectator::SetTime(float seconds) {
    timeLabel->text = seconds > 0 ? FormatTime(seconds, "N/A", defaultTimeFormat) : "";
}

void HUDSpectator::OnClickRestart() {
    if (mode) mode->gameInput.SetRestart(true);
}

void HUDSpectator::OnClickBack() {
    if (mode) mode->gameInput.SetPause(true);
}

void HUDSpectator::OnClickedTools() {
    HUD::ShowTools();
}

void HUDSpectator::OnFrame() {
    // The device may be absent. When present it gets the held state of both buttons every frame,
    // even without a mode.
    if (HudInputDevice* device = HudInputDevice::instance()) {
        device->restart = restartButton->isPressed();
        device->pause = backButton->isPressed();
    }
    // No mode and no time limit both count as 0, which hides the row just as a limit that has run
    // out does.
    const float left = mode ? mode->challengeTimeLeft().value_or(0) : 0;
    challengeRow->SetActive(left > 0);
    FormatShortTimeFast(left, challengeTime->text);
    if (!mode || !mode->gameCore.isLoaded) return;
    // The cast gives null when the camera watches nothing or something other than a player; place
    // and clock then keep what they last showed.
    const auto* watched = dynamic_cast<const Player*>(mode->gameCore.raceCamera->watched());
    if (!watched) return;
    const int total = static_cast<int>(mode->ranking().size());
    // Until the start everyone counts as last: with three in the ranking it shows 3 of 3.
    SetPosition(mode->gameCore.hasRaceStarted ? mode->PlaceOf(watched) : total, total);
    Follow(*watched);
}
