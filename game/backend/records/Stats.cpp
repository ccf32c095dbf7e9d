#include "game/backend/records/Stats.h"

#include "game/backend/UserDataManager.h"

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<ZarvoNet::Qrux::UserData::Stats>();
