/*
 * Answers who the player is from the shared GlobalSettings and his Profile record. The name and
 * the User come from the credential, the nation and region from the profile that UserDataManager
 * holds.
 */
#include "game/backend/GlobalSettings.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/User.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Profile.h"

std::string ZarvoNet::GlobalSettings::playerUsername() const {
    return credential ? credential->username : Engine::Localisation::Text("General/You");
}

const ZarvoNet::Qrux::UserNation* ZarvoNet::GlobalSettings::nation() const {
    return UserDataManager::Get<Qrux::UserData::Profile>().data.nation();
}

const ZarvoNet::Qrux::UserRegion* ZarvoNet::GlobalSettings::region() const {
    return UserDataManager::Get<Qrux::UserData::Profile>().data.region();
}

// Needs a signed-in player: without a credential, value() throws std::bad_optional_access.
User User::CreateMe() {
    const auto& me = Engine::Service<ZarvoNet::GlobalSettings>().credential.value();
    return {me.userId, me.username, {}, {}};
}

// Without a credential nobody is the player, so this gives false and does not throw.
bool User::isMe() const {
    const auto& me = Engine::Service<ZarvoNet::GlobalSettings>().credential;
    return me && me->IsMe(userId);
}
