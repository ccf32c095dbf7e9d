/*
 * Starts a career race from a zone and a track number. StartRace makes sure of the assets, looks
 * up the track's id and gives WayToRace two functions: one labels the loading screen, the other
 * loads the level's meta and passes it on to CareerMode::LoadGame. Its own promise waits for that
 * whole way.
 */
#include "game/career/CareerRaces.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "game/career/CareerMode.h"
#include "game/economy/CareerManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/WayToRace.h"
#include "game/services/Analytics.h"

using namespace Engine;

CareerManager::StartFunction& CareerManager::debugStartRace() {
    static PerRun<StartFunction> start;
    return *start;
}

Promise<> CareerManager::StartRace(int zoneNumber, int trackNumber, std::function<void()> whenCovered,
                                   bool isOnboarding) {
    Component& helper = Application::Current().helper();
    // The first zone comes with the game.
    if (zoneNumber > 1) co_await DownloadAssets::EnsureDownloadCompleted(helper, AssetBundleGroup::main);
    const std::string trackId = GetCachedTrackId(zoneNumber, trackNumber);
    // A function that is set here takes over entirely: the loading screen, whenCovered and the
    // analytics event are left out.
    if (debugStartRace()) {
        const Promise<> start = debugStartRace()(trackId);
        co_await start;
        co_return;
    }
    const auto label = [=](LoadingScreen& cover) {
        // The meta may not be cached yet. The name is left empty then, and the load below fetches
        // the meta for itself.
        const auto meta = LevelManager::GetCachedLevelMeta(trackId);
        if (IsBossTrack(trackNumber))
            cover.InitCareer(meta ? meta->name : "", OpponentEquipmentManager::GetBossName(zoneNumber));
        else
            cover.InitCareer({}, meta ? meta->name : "");
    };
    const auto load = [=](Component& way) -> Promise<> {
        if (whenCovered) whenCovered();
        Analytics::CareerStartTrack(trackId, zoneNumber, trackNumber);
        return LevelManager::LoadLevelMeta(way, trackId).Then(way, [=](const LevelManager::Meta& meta) {
            return CareerMode::LoadGame(meta, isOnboarding);
        });
    };
    const Promise<> race = WayToRace::Enter(label, load);
    co_await race;
}
