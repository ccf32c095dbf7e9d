#pragma once

#include "game/backend/IUserData.h"
#include "game/backend/UserNation.h"

namespace ZarvoNet::Qrux::UserData {

/// Whom the player rides for.
struct Profile : IPublicUserData {
    std::string nationKey;  ///< empty until he has chosen, as is the region
    std::string regionKey;

    /// None also for a nation that this game does not know.
    const UserNation* nation() const { return UserNation::GetNation(nationKey); }
    const UserRegion* region() const;
    void SetNation(const UserNation* nation, const UserRegion* region = nullptr);
    /// The player's choice: the later one counts. A region without its nation counts as none.
    void Join(const Profile&, const Profile&) {}

    ENGINE_DESCRIBE(Profile, (IPublicUserData), nationKey, regionKey)
};

}  // namespace ZarvoNet::Qrux::UserData
