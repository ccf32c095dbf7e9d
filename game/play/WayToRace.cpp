#include "game/play/WayToRace.h"

#include "engine/data/Service.h"
#include "engine/ui/EventSystem.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"
#include "game/services/AdsManager.h"

using namespace Engine;

Promise<> WayToRace::Enter(std::function<void(LoadingScreen& cover)> label, std::function<Promise<>()> load) {
    auto inputSwitch = Service<EventSystem>().SwitchOff();
    if (auto* popup = Popup<>::current()) popup->Close();  // it lies over the loading screen
    LoadingScreen& cover = LoadingScreen::Open();
    label(cover);
    co_await cover.fadeInCompletePromise();
    inputSwitch = nullptr;
    if (const auto* menu = Menu<>::current(); menu && !menu->isMenuStash()) Menu<>::Stash();
    try {
        const Promise<> race = load();
        co_await race;
        Service<AdsManager>().autoRequest = false;
    } catch (const Rejection& rejection) {
        if (const auto* menu = Menu<>::current(); menu && menu->isMenuStash()) Menu<>::Unstash();
        Service<LoadingScreen>().Close();
        GenericErrorPopup::Open()->Init(rejection.failure);
        throw;
    }
    Service<LoadingScreen>().Close();
}
