#include "game/missions/Missions.h"

#include "game/backend/UserDataManager.h"

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<ZarvoNet::Qrux::UserData::Missions>();
