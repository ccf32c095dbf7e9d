/*
 * Shows one offer as a card in the main menu and opens the store at that offer on a click.
 * Initialize sets `offer`, which everything else depends on: until then OnFrame and the language
 * listener do nothing.
 */
#include "game/store/StoreOfferMainMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/foundation/TimeUtil.h"
#include "game/store/StoreMenu.h"

using namespace Engine;

ENGINE_TYPE(StoreOfferMainMenu)

void StoreOfferMainMenu::OnCreate() {
    Localisation::onLanguageChange().Add(*this, [this] {
        if (offer) WriteTexts();
    });
}

void StoreOfferMainMenu::Initialize(const StoreManager::StoreOffer& newOffer) {
    // The same offer may be handed in again and again; this spares rebuilding the card each time.
    if (offer == newOffer) return;
    offer = newOffer;
    WriteTexts();
    ribbon->SetActive(offer->percentageOff > 0);
    const auto choose = [](const std::string& own, const std::string& ofStore) {
        return own.empty() ? ofStore : own;
    };
    rewardsWidget->Initialize(OfferContents(*offer),
                              choose(offer->mainMenuBackgroundOverride, offer->backgroundOverride),
                              choose(offer->mainMenuBackgroundOverlay, offer->backgroundOverlay));
}

void StoreOfferMainMenu::WriteTexts() {
    titleText->text = OfferContents(*offer).title;
    ribbonText->text =
        Localisation::Text("Menus/Store/PercentageOff", {{"0", std::to_string(offer->percentageOff)}});
}

bool StoreOfferMainMenu::isOver() const {
    // A hidden card keeps its last offer. Without the check for isActive it would report an end on
    // every frame after that offer ran out.
    return offer && object().isActive() && !StoreManager::GetTimeLeft(*offer, StoreManager::Clocks::Now());
}

void StoreOfferMainMenu::OnFrame() {
    if (!offer) return;
    const auto left = StoreManager::GetTimeLeft(*offer, StoreManager::Clocks::Now());
    const bool showsTime = left && offer->offerType == StoreManager::OfferType::Flash;
    infoTextParent->SetActive(showsTime);
    if (showsTime) infoText->text = Utils::TimeUtil::ToUIString(*left, -4, true);
}

void StoreOfferMainMenu::OnClickOffer() {
    StoreMenu::Open()->Init(*offer);
}
