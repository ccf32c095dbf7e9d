#include "game/race/HUDGame.h"

#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/race/FpsCounter.h"
#include "game/race/GameMode.h"
#include "game/race/HUDDebugInfo.h"
#include "game/simulation/ControlLayout.h"
#include "game/simulation/RaceButtonHandler.h"

using namespace Engine;

ENGINE_TYPE(HUDGame)

void HUDGame::Show(GameMode& gameMode) {
    shownMode = gameMode;
    SetRestartButtonEnabled(gameMode.canRestart());
    SetPauseButtonEnabled(gameMode.pauseExitAction() != GameMode::PauseExitAction::None);
    const bool hasTouchScreen = Devices::hasTouchScreen();
    raceButtonHandler->object().SetActive(hasTouchScreen);
    drivingHelp->SetActive(!hasTouchScreen);
    gameMode.raceButtons = hasTouchScreen ? raceButtonHandler : nullptr;
    if (hasTouchScreen) raceButtonHandler->Init(ControlLayout(), false);
}

void HUDGame::SetPosition(int position, int total) {
    if (position == cachedPosition && total == cachedTotal) return;
    cachedPosition = position;
    cachedTotal = total;
    positionPlate->SetActive(total > 1);
    positionLabel->text = Format("{0}<size=46>/{1}</size>", position, total);
}

void HUDGame::SetTime(float time) {
    if (time == cachedTime) return;
    cachedTime = time;
    Utils::RaceTimeUtil::FormatTimeFast(time, clock);
    timeLabel->text = clock;
}

void HUDGame::SetLap(int current, int amount) {
    if (current == cachedLap && amount == cachedLaps) return;
    cachedLap = current;
    cachedLaps = amount;
    lapLabel->text = Format("LAP {0}/{1}", current, amount);
}

void HUDGame::SetProgress(float share) {
    progress->value = share;
    if (share > 0.1f) drivingHelp->SetActive(false);
}

void HUDGame::SetPauseButtonEnabled(bool isEnabled) {
    pauseButton->SetActive(isEnabled);
}

void HUDGame::SetRestartButtonEnabled(bool isEnabled) {
    restartButton->SetActive(isEnabled);
}

void HUDGame::OnClickRestart() {
    if (shownMode) shownMode->gameInput.SetRestart(true);
}

void HUDGame::OnClickPause() {
    if (shownMode) shownMode->gameInput.SetPause(true);
}
