#include "game/economy/records/StoreInfo.h"

#include "game/backend/UserDataManager.h"

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<ZarvoNet::Qrux::UserData::StoreInfo>();
