/*
 * Starts a career race: makes sure that the assets are there, fetches the track's meta, fades in a
 * loading screen, clears the menus behind it and loads the level. Input is switched off from the
 * beginning of BeginRace until the cover is complete. A rejection in BeginRace brings back a
 * stashed menu, closes the cover, opens an error popup and goes on to the caller.
 */
#include "game/race/career/CareerRaces.h"

#include "engine/core/Application.h"
#include "engine/ui/EventSystem.h"
#include "game/economy/CareerManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"
#include "game/race/career/CareerMode.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"

using namespace Engine;

namespace {

void LeaveMenus(const std::function<void()>& whenCovered) {
    if (whenCovered) whenCovered();
    if (auto* popup = Popup<>::current()) popup->Close();
    if (const auto* menu = Menu<>::current(); menu && !menu->isMenuStash()) Menu<>::Stash();
}

// whenCovered is taken by value, since the coroutine uses it after several waits, when a caller's
// reference might be gone.
Promise<> BeginRace(int zone, int track, std::function<void()> whenCovered) {
    auto inputSwitch = EventSystem::Current().SwitchOff();
    const std::string trackId = CareerManager::GetCachedTrackId(zone, track);
    const auto meta = co_await LevelManager::LoadLevelMeta(Application::Current().helper(), trackId);
    LoadingScreen& cover = LoadingScreen::Open();
    if (CareerManager::IsBossTrack(track))
        cover.InitCareer(meta->name, OpponentEquipmentManager::GetBossName(zone));
    else
        cover.InitCareer({}, meta->name);
    co_await cover.fadeInCompletePromise();
    inputSwitch = nullptr;
    LeaveMenus(whenCovered);
    Analytics::CareerStartTrack(trackId, zone, track);
    co_await CareerMode::LoadGame(meta);
    AdsManager::instance().autoRequest = false;
}

}  // namespace

Promise<> CareerManager::StartRace(int zoneNumber, int trackNumber, std::function<void()> whenCovered) {
    // The first zone comes with the game.
    if (zoneNumber > 1)
        co_await DownloadAssets::EnsureDownloadCompleted(Application::Current().helper(),
                                                         AssetBundleGroup::main);
    try {
        co_await BeginRace(zoneNumber, trackNumber, std::move(whenCovered));
    } catch (const Rejection& rejection) {
        // The failure may come before LeaveMenus, while the ordinary menu is still current; there
        // is nothing to unstash then.
        if (const auto* menu = Menu<>::current(); menu && menu->isMenuStash()) Menu<>::Unstash();
        LoadingScreen::instance().Close();
        GenericErrorPopup::Open()->Init(rejection.failure);
        throw;
    }
    LoadingScreen::instance().Close();
}
