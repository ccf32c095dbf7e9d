#include "game/backend/GlobalSettings.h"

#include "engine/core/PerRun.h"
#include "game/backend/User.h"

ZarvoNet::GlobalSettings& ZarvoNet::GlobalSettings::Current() {
    static Engine::PerRun<GlobalSettings> settings;
    return *settings;
}

User User::CreateMe() {
    const auto& me = ZarvoNet::GlobalSettings::Current().credential.value();
    return {me.userId, me.username, {}, {}};
}

bool User::isMe() const {
    const auto& me = ZarvoNet::GlobalSettings::Current().credential;
    return me && me->IsMe(userId);
}
