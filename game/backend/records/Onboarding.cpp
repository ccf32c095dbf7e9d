#include "game/backend/records/Onboarding.h"

#include "game/backend/UserDataManager.h"

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<ZarvoNet::Qrux::UserData::Onboarding>();
