#include "game/backend/records/Stats.h"

#include "game/backend/TakeLarger.h"
#include "game/backend/UserDataManager.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Stats>();

void Stats::Join(const IUserData& other) {
    TakeLarger(*this, static_cast<const Stats&>(other));
}

}  // namespace ZarvoNet::Qrux::UserData
