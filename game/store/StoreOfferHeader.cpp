/*
 * Writes the name of a section above it and, for daily offers, shows a countdown that is renewed
 * on every frame from the section's first offer.
 */
#include "game/store/StoreOfferHeader.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/economy/StoreManager.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"

using namespace Engine;
using StoreManager::OfferType;

ENGINE_TYPE(StoreOfferHeader)

void StoreOfferHeader::Init(const StoreManager::StoreOffer& firstOffer) {
    storeOffer = firstOffer;
    offerTextLabel->text =
        Localisation::Text("Menus/Store/Section_" + StringExt::ToLower(firstOffer.section));
    timerObject->SetActive(storeOffer.offerType == OfferType::Daily);
    // Called at once, so that the label does not wait for the next frame to get its text.
    OnFrame();
}

void StoreOfferHeader::OnFrame() {
    const auto left = StoreManager::GetTimeLeft(storeOffer, StoreManager::Clocks::Now());
    offerTimerLabel->text = left ? Utils::TimeUtil::ToUIString(*left, -4, true) : "";
}
