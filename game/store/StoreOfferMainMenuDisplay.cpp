/*
 * Picks up to two offers for the main menu and moves on through the list every seven seconds.
 * OnCreate asks for the server's time if it is missing, and OnFrame holds back until it is there.
 * An offer that ends while shown brings the next update forward.
 */
#include "game/store/StoreOfferMainMenuDisplay.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/backend/api/Accounts.h"
#include "game/foundation/TimeUtil.h"
#include "game/store/StoreMenu.h"

#include <algorithm>

using StoreManager::OfferSpecialBehaviour;
using StoreManager::StoreOffer;

ENGINE_TYPE(StoreOfferMainMenuDisplay)

namespace {

constexpr double updateFrequency = 7;

// Those that want to be seen and can be taken now.
std::vector<StoreOffer> GetFrontOffers() {
    auto offers = StoreMenu::GetSortedOffers();
    const auto clocks = StoreManager::Clocks::Now();
    std::erase_if(offers, [&](const StoreOffer& offer) {
        const bool isForFront = offer.specialBehaviour == OfferSpecialBehaviour::StoreFront ||
                                offer.specialBehaviour == OfferSpecialBehaviour::Both;
        return !isForFront || StoreManager::GetOfferState(offer, clocks) != StoreManager::OfferState::Open;
    });
    return offers;
}

}  // namespace

void StoreOfferMainMenuDisplay::OnCreate() {
    firstOffer->object().SetActive(false);
    secondOffer->object().SetActive(false);
    if (!Utils::TimeUtil::hasServerTime()) ZarvoNet::API::GetServerTime::SendRequest(*this);
}

void StoreOfferMainMenuDisplay::OnFrame() {
    const bool isOver = firstOffer->isOver() || secondOffer->isOver();
    if (Utils::TimeUtil::hasServerTime() &&
        (isOver || Engine::Application::Current().clock.unscaledTime >= nextUpdate))
        UpdateOffers();
}

void StoreOfferMainMenuDisplay::UpdateOffers() {
    nextUpdate = Engine::Application::Current().clock.unscaledTime + updateFrequency;
    StoreManager::UpdateStoreOffers();
    const auto offers = GetFrontOffers();
    firstOffer->object().SetActive(!offers.empty());
    secondOffer->object().SetActive(offers.size() > 1);
    // This must come before `next`, which divides by the number of offers.
    if (offers.empty()) return;

    const auto next = [&](size_t index) { return (index + 1) % offers.size(); };
    // The remainder keeps the index valid when the list has become shorter. With offers A, B, C
    // and index 0, the first update shows B and C, the next C and A, then A and B.
    firstOfferIndex = next(firstOfferIndex);
    // A welcome offer keeps the second place.
    const auto welcome = std::ranges::find(offers, "store_welcome_offer_1", &StoreOffer::abTestKey);
    const bool isWelcome = welcome != offers.end() && offers.size() > 1;
    // The welcome offer is skipped here, or it would stand in both places. If B is the welcome
    // offer of A, B, C, the first place goes from C to A and back.
    if (isWelcome && offers[firstOfferIndex] == *welcome) firstOfferIndex = next(firstOfferIndex);
    firstOffer->Initialize(offers[firstOfferIndex]);
    if (offers.size() > 1) secondOffer->Initialize(isWelcome ? *welcome : offers[next(firstOfferIndex)]);
}
