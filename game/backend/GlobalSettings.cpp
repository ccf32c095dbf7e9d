#include "game/backend/GlobalSettings.h"

#include "engine/core/PerRun.h"
#include "game/backend/User.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Profile.h"

ZarvoNet::GlobalSettings& ZarvoNet::GlobalSettings::Current() {
    static Engine::PerRun<GlobalSettings> settings;
    return *settings;
}

std::shared_ptr<const void> ZarvoNet::GlobalSettings::PauseSyncing() {
    if (const auto held = syncPause.lock()) return held;
    const auto pause = std::make_shared<char>();
    syncPause = pause;
    return pause;
}

const ZarvoNet::Qrux::UserNation* ZarvoNet::GlobalSettings::nation() const {
    return UserDataManager::Get<Qrux::UserData::Profile>().data.nation();
}

const ZarvoNet::Qrux::UserRegion* ZarvoNet::GlobalSettings::region() const {
    return UserDataManager::Get<Qrux::UserData::Profile>().data.region();
}

User User::CreateMe() {
    const auto& me = ZarvoNet::GlobalSettings::Current().credential.value();
    return {me.userId, me.username, {}, {}};
}

bool User::isMe() const {
    const auto& me = ZarvoNet::GlobalSettings::Current().credential;
    return me && me->IsMe(userId);
}
