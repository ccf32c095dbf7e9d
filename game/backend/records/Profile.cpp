/*
 * Registers the profile record, looks up the player's region through his nation, and stores a
 * choice as two keys.
 */
#include "game/backend/records/Profile.h"

#include "game/backend/UserDataManager.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Profile>();

const UserRegion* Profile::region() const {
    const UserNation* mine = nation();
    return mine ? mine->GetRegion(regionKey) : nullptr;
}

void Profile::SetNation(const UserNation* nation, const UserRegion* region) {
    nationKey = nation ? nation->id : "";
    // A region given without a nation is dropped, so its key is not stored alone.
    regionKey = nation && region ? region->id : "";
}

}  // namespace ZarvoNet::Qrux::UserData
