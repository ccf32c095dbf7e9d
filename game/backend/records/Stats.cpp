#include "game/backend/records/Stats.h"

#include "game/backend/TakeLarger.h"
#include "game/backend/UserDataManager.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Stats>();

// Nobody can do more in a life, and there is no room for more on a profile.
void Stats::OnLoad() {
    constexpr int64_t most = 999'999'999;
    for (int64_t* count : {&totalAttempts, &tracksPlayed, &backflips, &frontflips, &crashes})
        *count = std::clamp<int64_t>(*count, 0, most);
    for (double* amount : {&timePlayed, &distanceTraveled})
        *amount = *amount > 0 ? std::min(*amount, static_cast<double>(most)) : 0;  // also what is no number
}

void Stats::Join(const IUserData& other) {
    TakeLarger(*this, static_cast<const Stats&>(other));
}

}  // namespace ZarvoNet::Qrux::UserData
