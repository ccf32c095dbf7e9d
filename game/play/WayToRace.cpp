/*
 * Takes the player from the menus into a race behind a loading screen. Enter covers everything,
 * parks the menus once the cover has faded in, and then waits until the race has loaded or the
 * player cancels, whichever comes first. A failure and a cancel end in the same catch block, which
 * brings the menus back, closes the cover and rethrows.
 */
#include "game/play/WayToRace.h"

#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/ui/EventSystem.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Menu.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/Popup.h"
#include "game/race/GameMode.h"
#include "game/services/AdsManager.h"

using namespace Engine;

namespace {

/// The player has gone back.
struct CalledOff {};

// Rejected when the player goes back before the race is there; nothing of it is left then.
Promise<> LoadUnlessCalledOff(LoadingScreen& cover, WayToRace::Load load) {
    Component& way = SceneObject::Create("WayToRace").Add<Component>();
    const Deferred<> ended;
    cover.AllowToCancel([ended] { ended.Reject(CalledOff()); });
    load(way).Settle(ended);
    try {
        co_await ended.promise();
    } catch (const Rejection& rejection) {
        // The component goes in both cases, but only calling off also removes a GameMode that the
        // load may have made by then.
        way.object().RemoveNow();
        if (!rejection.failure.As<CalledOff>()) throw;
        if (auto* race = FindInScenes<GameMode>()) race->object().RemoveNow();
        throw;
    }
    way.object().RemoveNow();
}

}  // namespace

Promise<> WayToRace::Enter(std::function<void(LoadingScreen& cover)> label, Load load) {
    auto inputSwitch = Service<EventSystem>().SwitchOff();
    if (auto* popup = Popup<>::current()) popup->Close();  // it lies over the loading screen
    LoadingScreen& cover = LoadingScreen::Open();
    label(cover);
    co_await cover.fadeInCompletePromise();
    // Input stays off until the cover has faded in, so that no menu below it gets a press; it must
    // be on again for cancelling.
    inputSwitch = nullptr;
    ParkMenus();
    try {
        const Promise<> race = LoadUnlessCalledOff(cover, load);
        co_await race;
        Service<AdsManager>().autoRequest = false;
        // Who is new was still on his way into the main menu.
        co_await Until([] { return !MenuTransition::isTransitioning(); });
    } catch (const Rejection& rejection) {
        if (const auto* menu = Menu<>::current(); menu && menu->isMenuStash()) Menu<>::Unstash();
        Service<LoadingScreen>().Close();
        if (!rejection.failure.As<CalledOff>()) GenericErrorPopup::Open()->Init(rejection.failure);
        throw;
    }
    Service<LoadingScreen>().Close();
}

// Stops at the first menu that does not end a race. A stash already on top is left alone, so a
// second call adds none.
void WayToRace::ParkMenus() {
    while (Menu<>::current() && Menu<>::current()->endsRace()) Menu<>::current()->CloseImmediate();
    if (const auto* menu = Menu<>::current(); menu && !menu->isMenuStash()) Menu<>::Stash();
}
