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

std::string LoadingScreen::randomTip() {
    const int number = Application::Current().random.Int(1, maxHints + 1);
    return Localisation::Text("Menus/LoadingScreen/Tip_" + std::to_string(number));
}
