/*
 * Registers the onboarding record with the user data manager during static initialisation, and
 * joins two copies by folding one after the other into this record, group by group.
 */
#include "game/backend/records/Onboarding.h"

#include "game/backend/TakeLarger.h"
#include "game/backend/UserDataManager.h"

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Onboarding>();

void Onboarding::Join(const Onboarding& one, const Onboarding& other) {
    for (const Onboarding* side : {&one, &other}) {
        TakeLarger(career, side->career);
        TakeLarger(versus, side->versus);
        TakeLarger(events, side->events);
    }
}

}  // namespace ZarvoNet::Qrux::UserData
