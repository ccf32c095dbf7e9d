#include "game/backend/records/Onboarding.h"

#include "game/backend/TakeLarger.h"
#include "game/backend/UserDataManager.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Onboarding>();

void Onboarding::Join(const IUserData& other) {
    const auto& theirs = static_cast<const Onboarding&>(other);
    TakeLarger(career, theirs.career);
    TakeLarger(versus, theirs.versus);
    TakeLarger(events, theirs.events);
}

}  // namespace ZarvoNet::Qrux::UserData
