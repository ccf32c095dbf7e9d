#include "game/shell/EntryPoint.h"

#include "game/backend/CountryDetector.h"
#include "game/backend/CountryFlag.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserDataUtil.h"
#include "game/backend/UserNation.h"
#include "game/foundation/BuildInfo.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelManager.h"

using Engine::Promise;
using ZarvoNet::Qrux::UserNation;

void EntryPoint::OnFirstFrame() {
    Start().Fail([](const Engine::Failure& failure) {
        Engine::Log::Error("The game did not start: " + failure.message);
    });
}

Promise<> EntryPoint::Start() {
    Engine::Log::Info("Game started, version " + std::string(BuildInfo::version));
    co_await UserNation::LoadNations(*this);
    co_await LoadCredential();
    co_await UserDataManager::LoadAll(*this);
    UserDataManager::UploadUserData();
    UnsyncedTrackStats::LoadIfNeeded();
    const std::vector<Promise<>> levels{LevelManager::LoadBundledLevels(*this)};
    co_await Engine::AllSettled(levels);
    DraftManager::instance();  // sends what the last run could not
    Utils::UserDataUtil::DeleteOtherPlayersData(*this);

    // The flag will be at hand when the player is asked where he is from.
    const auto* nation = UserNation::GetNation(co_await CountryDetector::FindCountryCode(*this));
    ZarvoNet::CountryFlag::ImageOf(nation ? nation->id : "US").GetTexture2D(*this);
}

Promise<> EntryPoint::LoadCredential() {
    if (!GamePaths::credential().Exists()) co_return;
    try {
        ZarvoNet::GlobalSettings::Current().credential = co_await ZarvoNet::Credential::Load(*this);
    } catch (const Engine::Rejection& rejection) {
        Engine::Log::Error("The player is not signed in: " + rejection.failure.message);
    }
}
