/*
 * Looks in each frame whether it may work, and does nothing while syncing is not allowed or
 * screens change. The first frame after such a rest starts a round, which loads and uploads the
 * player's data, fetches assets and reads screens ahead. Between rounds it synchronizes the wallet
 * when that is due, warns once of failed saves, and refreshes time zone and account at intervals.
 */
#include "game/shell/Upkeep.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/draw/Texture.h"
#include "game/account/Account.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/hub/MainMenu.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/ScreenFiles.h"
#include "game/services/AddressableAssetManager.h"

#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;

bool Upkeep::isResting() {
    return !Service<ZarvoNet::GlobalSettings>().isSyncingAllowed() || MenuTransition::isTransitioning();
}

void Upkeep::OnFrame() {
    if (isResting()) {
        hasRested = true;
        return;
    }
    // The exchange clears the mark as it is read, so one rest leads to one round, however many
    // frames it lasted.
    if (std::exchange(hasRested, false)) MakeRound();
    if (Service<Wallet>().isTimeToSynchronize()) Service<Wallet>().Synchronize();
    TellWhenNothingIsSaved();
    constexpr double lookInterval = 600;  // seconds
    const double now = Application::Current().clock.unscaledTime;
    // nextLook starts at 0, so the first frame without rest looks at once. After a look at 12
    // seconds the next comes at 612 or later.
    if (now < nextLook) return;
    nextLook = now + lookInterval;
    Utils::TimeUtil::UpdateTimeZoneInfo();
    Account::Refresh(Application::Current().helper());
}

void Upkeep::TellWhenNothingIsSaved() {
    // When no popup may come now, hasToldSo stays false and the next frame tries again.
    if (hasToldSo || !Utils::FileUtil::hasFailedSaves() || !Popup<>::canComeUnasked()) return;
    hasToldSo = true;
    GenericErrorPopup::Open()->Init(Localisation::Text("Errors/Title"),
                                    Localisation::Text("Errors/DiskFull"));
}

// Most of it is done after the first time, and what has failed is tried again.
void Upkeep::MakeRound() {
    Component& helper = Application::Current().helper();
    // Another device of the player may have been used in the meantime.
    UserDataManager::LoadAll(helper).Done([] {
        // Uploading waits for the load, so that what another device has stored is read first.
        UserDataManager::UploadUserData();
        if (auto* menu = dynamic_cast<MainMenu*>(Menu<>::current())) menu->ShowProgress();
    });
    Wallet& wallet = Service<Wallet>();
    if (Utils::TimeUtil::IsOlderThanSeconds(wallet.lastSyncTime, ZarvoNet::UserRecord::syncIntervalSeconds))
        wallet.Synchronize();
    // The optional bundles wait for the main ones, so the two do not load side by side.
    AddressableAssetManager::DownloadDependencies(helper, AssetBundleGroup::main).Done([&helper] {
        AddressableAssetManager::DownloadDependencies(helper, AssetBundleGroup::optional);
    });
    // The exchange sets the mark at once, so later rounds skip the reading.
    if (!std::exchange(hasReadScreens, true))
        ReadScreensAhead(helper, Resources::List(Template::assetFiles, "Menu/Menus"));
    const int zone = UserDataManager::Get<Career>().data.lastUnlockedZone();
    Resources::LoadSoon<Texture>("Maps/zone" + std::to_string(zone));  // CareerMenu shows it at once
}
