/*
 * Merges the store records of two devices into one that holds each offer and each seen hash once,
 * in the order in which they first appear.
 */
#include "game/economy/records/StoreInfo.h"

#include "game/backend/UserDataManager.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<StoreInfo>();

void StoreInfo::Join(const StoreInfo& one, const StoreInfo& other) {
    for (const StoreInfo* side : {&one, &other}) {
        for (const int hash : side->seenNonRepeatableOffersHash)
            if (std::ranges::find(seenNonRepeatableOffersHash, hash) == seenNonRepeatableOffersHash.end())
                seenNonRepeatableOffersHash.push_back(hash);
        for (const StoreManager::StoreOffer& their : side->currentStoreOffers) {
            // An equal offer is not added again: the copy already here keeps its place and takes
            // in the other through its own Join.
            const auto same = std::ranges::find(currentStoreOffers, their);
            if (same == currentStoreOffers.end())
                currentStoreOffers.push_back(their);
            else
                same->Join(their);
        }
    }
}

}  // namespace ZarvoNet::Qrux::UserData
