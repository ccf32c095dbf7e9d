/*
 * Fills the loading screen with one of two views and a random tip, and holds back its cancel
 * button for a while. The Init methods end in ShowScreen, which returns the screen for chaining.
 * AllowToCancel sets the action and the time from which OnFrame shows the button.
 */
#include "game/menus/LoadingScreen.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/RaceEvent.h"
#include "game/levels/LevelMeta.h"

using namespace Engine;

ENGINE_TYPE(LoadingScreen)

LoadingScreen& LoadingScreen::InitStandard() {
    return ShowScreen(standardScreen);
}

LoadingScreen& LoadingScreen::InitCareer(std::string zoneName, std::string trackName) {
    zoneNameLabel->text = std::move(zoneName);
    trackNameLabel->text = std::move(trackName);
    return ShowScreen(careerScreen);
}

LoadingScreen& LoadingScreen::InitEvent(const RaceEvent& event, const LevelMeta& level) {
    return InitCareer(event.name, level.name);
}

LoadingScreen& LoadingScreen::ShowScreen(const SceneObject* screen) {
    for (SceneObject* each : {standardScreen.get(), careerScreen.get()}) each->SetActive(each == screen);
    gameHints->text = randomTip();
    return *this;
}

void LoadingScreen::AllowToCancel(Action cancel) {
    constexpr double usualWait = 3;  // seconds
    // If the clock stands at 10 now, the button shows from 13 on.
    cancelsFrom = Application::Current().clock.unscaledTime + usualWait;
    onClickCancel = std::move(cancel);
}

void LoadingScreen::OnFrame() {
    LoadingCover::OnFrame();
    cancelButton->SetActive(onClickCancel && Application::Current().clock.unscaledTime >= cancelsFrom);
}

void LoadingScreen::OnClickCancel() {
    // The back key comes through here too, so it has to wait for the button like a click.
    if (cancelButton->isActiveItself()) LoadingCover::OnClickCancel();
}

std::string LoadingScreen::randomTip() {
    // The upper bound is left out, hence the + 1: tips run from 1 to 24.
    const int number = Application::Current().random.Int(1, maxHints + 1);
    return Localisation::Text("Menus/LoadingScreen/Tip_" + std::to_string(number));
}
