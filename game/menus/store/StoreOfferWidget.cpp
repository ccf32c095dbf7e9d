/*
 * Shows one store offer and handles its purchase. Initialize copies the offer and fills title,
 * rewards, ribbon and stats. From then on UpdateState runs about once a second and after each buy
 * click: it fetches the current offer and sets button, price and countdown from its state. A buy
 * click takes the offer in the way its type asks for and hands the result to a popup or to
 * onPurchaseComplete.
 */
#include "game/menus/store/StoreOfferWidget.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/Wallet.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/store/LootBoxInfoPopup.h"
#include "game/menus/store/LootBoxPopup.h"
#include "game/menus/store/LootBoxRewardPopup.h"
#include "game/menus/store/ShowStoreOffersPopup.h"
#include "game/services/Analytics.h"

using namespace Engine;
using StoreManager::OfferState;
using StoreManager::OfferType;

ENGINE_TYPE(StoreOfferWidget)

void StoreOfferWidget::Initialize(const StoreManager::StoreOffer& newOffer) {
    storeOffer = newOffer;
    ShowContents();
    ribbon->SetActive(storeOffer.percentageOff > 0);
    ribbonText->text =
        Localisation::Text("Menus/Store/PercentageOff", {{"0", std::to_string(storeOffer.percentageOff)}});
    if (extraText)
        extraText->text = storeOffer.extraTextKey.empty() ? "" : Localisation::Text(storeOffer.extraTextKey);
    offerFace->look = storeOffer.price.isZero() ? Slab::Look::Second : Slab::Look::Go;
    UpdateStats();
    UpdateState();
}

void StoreOfferWidget::ShowContents() {
    titleText->text = Localisation::Text(storeOffer.nameLocKey);
    badge->SetActive(false);
    viewButton->object().SetActive(true);
    if (storeOffer.isFree()) {
        // Only a Freebie looks up its bag by the reward key. Other free offers, and a key that
        // finds no bag, get the picture of a Rare one.
        const auto bag = storeOffer.offerType == OfferType::Freebie
                             ? LootBoxManager::ReceiveNewSpecificLootBox(storeOffer.rewardKey)
                             : std::nullopt;
        return rewardsWidget->InitializeLootBox(bag ? bag->rarityEnum : LootBoxManager::BoxRarity::Rare);
    }
    const auto reward = CSVRewardManager::GetReward(storeOffer.rewardKey);
    // Without a reward the offer keeps its own name, a hidden badge and a visible view button.
    if (!reward) return;
    rewardsWidget->Initialize(*reward);
    // What can be more than one thing is worth a look.
    viewButton->object().SetActive(CSVRewardManager::GetAllRewards(storeOffer.rewardKey)->itemRewards.size() >
                                   1);
    const auto things = Thing::Of(*reward);
    // A single thing lends the offer its name and, if it has one, its badge. A bundle keeps the
    // name set above.
    if (things.size() != 1) return;
    titleText->text = things.front().name();
    badgeText->text = things.front().badge();
    badge->SetActive(!badgeText->text.empty());
}

void StoreOfferWidget::UpdateStats() {
    if (!statComparison || storeOffer.isFree()) return;
    std::vector<std::string> items;
    const auto all = CSVRewardManager::GetAllRewards(storeOffer.rewardKey);
    // One outcome is compared with all that are possible. If both have 3 items, those 3 go into
    // the comparison; with 1 out of 3 the list stays empty, and Init is called with the empty
    // list.
    if (const auto reward = CSVRewardManager::GetReward(storeOffer.rewardKey);
        reward && reward->itemRewards.size() == all->itemRewards.size())  // else chance decides
        for (const auto& [id, count] : reward->itemRewards) items.push_back(id);
    statComparison->Init(items);
}

void StoreOfferWidget::OnFrame() {
    const double now = Application::Current().clock.unscaledTime;
    if (now >= nextUpdate) UpdateState();
}

void StoreOfferWidget::UpdateState() {
    // Set before the early return, so that an offer that is not found is looked for once a second
    // and not in each frame.
    nextUpdate = Application::Current().clock.unscaledTime + 1;
    const auto* current = StoreManager::FindCurrentOffer(storeOffer);
    if (!current) return;  // the screen is about to remove it
    // The new copy brings the purchase amount and cooldown that are read below. Title, rewards and
    // ribbon stay as Initialize made them.
    storeOffer = *current;
    // One reading of the clocks serves both the state and the countdown, so the two cannot
    // disagree.
    const auto clocks = StoreManager::Clocks::Now();
    const OfferState state = StoreManager::GetOfferState(storeOffer, clocks);
    const auto countdown = [](TimeSpan left) { return Utils::TimeUtil::ToUIString(left, -4, true); };
    if (state == OfferState::Bought)
        infoText->text = Localisation::Text("Menus/Store/Bought");
    else if (state == OfferState::Locked)
        infoText->text = Localisation::Text(
            "Menus/Store/OpenIn", {{"TIME", countdown(storeOffer.cooldownEndTime - clocks.server)}});
    else
        infoText->text = "";
    info->SetActive(state != OfferState::Open);
    offerButton->object().SetActive(state == OfferState::Open);
    // A free offer reads as a claim while purchaseAmount is above 0; in all other cases the price
    // is written.
    buttonText->text = storeOffer.isFree() && storeOffer.purchaseAmount > 0
                           ? Localisation::Text("Menus/Store/Claim")
                           : storeOffer.price.ToStringWithSprites();
}

void StoreOfferWidget::OnClickBuy() {
    // Comes before the calls that take an offer, so nothing is taken while the server time is
    // unknown.
    if (!Utils::TimeUtil::hasServerTime()) {
        GenericErrorPopup::Open()->Init(Localisation::Text("Errors/Connect"),
                                        Localisation::Text("Errors/ConnectDetails"));
    } else if (storeOffer.offerType == OfferType::FreeBox) {
        if (StoreManager::TakeFreeBox(storeOffer)) LootBoxPopup::Open()->Init();
    } else if (const auto purchase = StoreManager::TakeOffer(storeOffer)) {
        // Free offers are not reported as purchases. The place is found from the parents: a widget
        // inside a popup reports "popup", any other "store_menu".
        if (!storeOffer.isFree())
            Analytics::PurchaseForGameCurrency(storeOffer,
                                               object().FindInParents<Popup<>>() ? "popup" : "store_menu");
        if (storeOffer.offerType == OfferType::Freebie)
            LootBoxRewardPopup::Open()->Init(purchase->result);
        else
            onPurchaseComplete(*purchase);
    } else if (!ZarvoNet::Qrux::Wallet::instance().CanAfford(storeOffer.price)) {
        // Reached when TakeOffer gave nothing and the wallet cannot pay. If it gave nothing for
        // another reason, no popup opens.
        ShowStoreOffersPopup::Open()->InitGetCurrencyOffer(storeOffer.price);
    }
    // Brings the button and texts up to date at once, without waiting for the next second.
    UpdateState();
}

void StoreOfferWidget::OnClickView() {
    // The key is tried as a CSV reward first and then as a loot box. If it is neither, nothing
    // opens.
    if (const auto* reward = CSVRewardManager::GetCsvReward(storeOffer.rewardKey))
        LootBoxInfoPopup::Open()->Init(*reward, storeOffer.nameLocKey);
    else if (const auto bag = LootBoxManager::ReceiveNewSpecificLootBox(storeOffer.rewardKey))
        LootBoxInfoPopup::Open()->Init(*bag);
}
