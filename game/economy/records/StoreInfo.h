#pragma once

#include "game/backend/IUserData.h"
#include "game/economy/StoreOffer.h"

#include <vector>

namespace ZarvoNet::Qrux::UserData {

/// What the store offers this player.
struct StoreInfo : IUserData {
    std::vector<StoreManager::StoreOffer> currentStoreOffers;
    std::vector<int> seenNonRepeatableOffersHash;  ///< of the offers that he will not get again

    /// What either device was offered stays, and what was taken on either is taken. The wallet pays it once.
    void Join(const StoreInfo& one, const StoreInfo& other);

    ENGINE_DESCRIBE(StoreInfo, (IUserData), currentStoreOffers, seenNonRepeatableOffersHash)
};

}  // namespace ZarvoNet::Qrux::UserData
