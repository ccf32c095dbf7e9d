/*
 * Shows store offers for one of two reasons: they are new, or the player lacks currency for
 * something. Whether itemPrice is set tells the two apart, and OnFrame and OnPurchased go by it.
 * Both ways end in Add, which builds the cards and fits the panel to them. When an offer ends or a
 * purchase is done, the currency offers are chosen afresh, because the missing amount may have
 * changed.
 */
#include "game/store/ShowStoreOffersPopup.h"

#include "engine/core/PerRun.h"
#include "engine/core/Veto.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Wallet.h"
#include "game/services/GameABTests.h"
#include "game/store/ShowStorePurchasePopup.h"
#include "game/store/StoreMenu.h"

#include <algorithm>

using namespace Engine;
using StoreManager::StoreOffer;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(ShowStoreOffersPopup)

namespace {

PerRun<Veto> newOffers;

}  // namespace

// While somebody holds what this returns, ShowNewOffers stays silent.
std::shared_ptr<const void> ShowStoreOffersPopup::HoldNewOffers() {
    return newOffers->Take();
}

void ShowStoreOffersPopup::ShowNewOffers() {
    if (!StoreManager::hasPopupOffers() || !canComeUnasked()) return;
    // Who is still learning to ride has other things to look at.
    const bool isLearning =
        GameABTests::onboarding.version() != OnboardingVersion::NoOnboarding &&
        !UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career.hasShownTrack3;
    if (isLearning || newOffers->isTaken()) return;
    // The offers are taken only after the checks above, so that a refusal leaves them for a later
    // call.
    const auto offers = StoreManager::TakePopupOffers();
    if (offers.empty()) return;
    Service<EventSystem>().BeginUnasked();
    Open()->InitNewOffer(offers);
}

void ShowStoreOffersPopup::InitNewOffer(const std::vector<StoreOffer>& newOffers) {
    title->text = Localisation::Text("Popup/ShowStoreOffersPopup/NewOffersTitle");
    description->text = Localisation::Text("Popup/ShowStoreOffersPopup/NewOffersDescription");
    Add(newOffers);
}

void ShowStoreOffersPopup::InitGetCurrencyOffer(const Price& price, const Reward& wanted) {
    // Who cannot afford these either is led on, not deeper.
    auto* earlier = dynamic_cast<ShowStoreOffersPopup*>(current());
    // Only a popup with a price gives way; one with new offers stays. The test comes before
    // itemPrice is set, so a fresh popup that is itself the current one does not close itself.
    if (earlier && earlier->itemPrice) earlier->Close();
    itemPrice = price;
    wantedReward = wanted;
    title->text = Localisation::Text("Popup/ShowStoreOffersPopup/GetCurrencyTitle");
    ShowCurrencyOffers();
}

void ShowStoreOffersPopup::ShowCurrencyOffers() {
    auto offers = StoreMenu::GetSortedOffers();
    std::erase_if(offers, [this](const StoreOffer& offer) { return !IsCurrencyOffer(offer); });
    std::string money = requiredCurrency().ToStringWithSprites();
    // If there were nothing but blanks, npos + 1 would be 0 and the text would become empty.
    money.erase(money.find_last_not_of(' ') + 1);  // a full stop may follow
    description->text =
        Localisation::Text(offers.empty() ? "Popup/ShowStoreOffersPopup/EarnCurrencyDescription"
                                          : "Popup/ShowStoreOffersPopup/GetCurrencyDescription",
                           {{"MONEY", money}});
    Add(offers);
}

// Needs itemPrice to be set. Each currency is counted by itself: a price of 500 with 300 owned
// lacks 200, with 800 owned it lacks 0 and not -300.
Price ShowStoreOffersPopup::requiredCurrency() const {
    const Wallet& wallet = Service<Wallet>();
    const auto missing = [](int price, int64_t owned) {
        return static_cast<int>(std::max<int64_t>(price - owned, 0));
    };
    return {missing(itemPrice->soft, wallet.softAmount()), missing(itemPrice->hard, wallet.hardAmount())};
}

bool ShowStoreOffersPopup::IsCurrencyOffer(const StoreOffer& offer) const {
    const auto reward = offer.isFree() ? std::nullopt : CSVRewardManager::GetReward(offer.rewardKey);
    const Price missing = requiredCurrency();
    const bool helps =
        reward && ((missing.soft > 0 && reward->soft > 0) || (missing.hard > 0 && reward->hard > 0));
    // Whoever wants soft currency is not shown an offer that costs soft currency, as he would pay
    // with the very thing he is after. The same goes for hard currency.
    const bool isCircle =
        (offer.price.soft > 0 && wantedReward.soft > 0) || (offer.price.hard > 0 && wantedReward.hard > 0);
    return helps && !isCircle && Service<Wallet>().CanAfford(offer.price) &&
           StoreManager::GetOfferState(offer, StoreManager::Clocks::Now()) == StoreManager::OfferState::Open;
}

void ShowStoreOffersPopup::Add(const std::vector<StoreOffer>& offers) {
    // What the panel has around the cards, and what they take at least: the title needs some room, too.
    constexpr Vector2 frame{48, 168}, least{472, 246};
    constexpr float widest = 1120, gap = 16;  // more cards scroll
    constexpr float advice = 640;             // the sentence that stands there without cards
    float tallest = offers.empty() ? 0 : least.y, width = 0;
    // What was shown before goes, so Add replaces the cards and can be called again with a new
    // list.
    storeOfferRoot->RemoveChildren();
    widgets.clear();
    for (const StoreOffer& offer : offers) {
        auto* widget = StoreMenu::GetStoreOfferTemplate(offer)
                           ->Instantiate(storeOfferRoot.get())
                           .Find<StoreOfferWidget>();
        widget->Initialize(offer);
        // The offer is captured by value, because the purchase can come long after the list behind
        // the reference is gone.
        widget->onPurchaseComplete.Add(*this, [this, offer](const StoreManager::Purchase& purchase) {
            auto* popup = ShowStorePurchasePopup::Open();
            popup->Init(Localisation::Text(offer.nameLocKey), purchase.reward, purchase.result);
            // OnPurchased waits until the player has closed the popup with his purchase. This
            // popup may be gone by then, hence the Ref that is tested.
            popup->onClose = [self = Ref(*this)] {
                if (self) self->OnPurchased();
            };
        });
        widgets.emplace_back(*widget);
        const Vector2 size = widget->object().Find<Rectangle>()->size();
        tallest = std::max(tallest, size.y);
        width += size.x + gap;
    }
    panel->SetHeight(tallest + frame.y);
    // Two cards of 200 make a width of 432 with their gaps; that is raised to 472, and the frame
    // makes it 520. Six cards of 220 would need 1464 and stop at 1120. Without cards it is 640 +
    // 48.
    panel->SetWidth(std::min(std::max(width, offers.empty() ? advice : least.x) + frame.x, widest));
    // For the two cards of 200 the padding is 16 + (472 - 432) / 2 = 36. A row wider than 472 gets
    // just the gap.
    storeOfferRoot->Find<LineLayout>()->paddingMin.x =
        gap + std::max(least.x - width, 0.0f) / 2;  // in the middle
}

// An offer that ends meanwhile goes.
void ShowStoreOffersPopup::OnFrame() {
    const auto isOver = [](const auto& widget) { return widget->isOver(); };
    if (std::ranges::none_of(widgets, isOver)) return;
    Service<EventSystem>().BeginUnasked();
    StoreManager::UpdateStoreOffers();
    // A popup for missing currency stays even when no offer is left, and its text changes instead;
    // one with new offers closes.
    if (itemPrice) return ShowCurrencyOffers();
    std::erase_if(widgets, isOver);
    std::vector<StoreOffer> left;
    // Add clears the widgets, so their offers are copied out first.
    for (const auto& widget : widgets) left.push_back(widget->offer());
    left.empty() ? Close() : Add(left);
}

void ShowStoreOffersPopup::OnPurchased() {
    // With a price of 500 and 300 owned, buying 100 still leaves 100 missing, so the offers are
    // chosen again; from 500 on the popup goes back.
    if (itemPrice) return Service<Wallet>().CanAfford(*itemPrice) ? OnClickBack() : ShowCurrencyOffers();
    for (const auto& widget : widgets)
        if (widget) widget->UpdateStats();
}
