#include "game/race/HUDSpectator.h"

#include "engine/data/Type.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/race/GameMode.h"
#include "game/race/HUDSpectatorCameraControls.h"
#include "game/race/HUDSpectatorNetworkedGame.h"

using namespace Engine;
using namespace Utils::RaceTimeUtil;

ENGINE_TYPE(HUDSpectator)

void HUDSpectator::Setup(GameMode& gameMode, bool showCameraControls, bool isNetworked) {
    mode = gameMode;
    challengeRow->SetActive(gameMode.challengeTimeLeft().has_value());
    cameraControls->object().SetActive(showCameraControls);
    networkedGame->object().SetActive(isNetworked);
    if (isNetworked) networkedGame->Init(*gameMode.gameCore.raceCamera);
    if (!showCameraControls) return;
    cameraControls->Init(*gameMode.gameCore.raceCamera);
    cameraControls->OnClickCameraLead();
}

void HUDSpectator::SetTime(float seconds) {
    timeLabel->text = seconds > 0 ? FormatTime(seconds, "N/A", defaultTimeFormat) : "";
}

void HUDSpectator::OnClickRestart() {
    if (mode) mode->Restart();
}

void HUDSpectator::OnClickBack() {
    if (mode) mode->FinishWatchReplay();
}

void HUDSpectator::OnFrame() {
    if (const auto left = mode ? mode->challengeTimeLeft() : std::nullopt)
        FormatShortTimeFast(*left, challengeTime->text);
}
