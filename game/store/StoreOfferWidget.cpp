/*
 * Runs one offer card: its contents, badge, stats, countdown and button, and what a click on it
 * does. Initialize keeps a copy of the offer and works out `contents`, which the stats read later.
 * From then on OnFrame calls UpdateState once a second to fetch the offer's current data and
 * switch between button and info text. InitializeGraphicsOnly makes a card that just shows
 * something, and its flag turns those updates off. Buying goes through StoreManager, and the
 * outcome opens a popup or is passed on to the listeners of onPurchaseComplete.
 */
#include "game/store/StoreOfferWidget.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Draw.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/services/Analytics.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/store/ShowStoreOffersPopup.h"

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
    offerButton->object().FindOrAdd<KeyHint>().isFinal = !storeOffer.price.isZero();
    UpdateStats();
    UpdateState();
}

void StoreOfferWidget::InitializeGraphicsOnly(const StoreManager::StoreOffer& newOffer,
                                              const Reward& reward) {
    // Set before Initialize, because UpdateStats and UpdateState, which it calls, return early on
    // this flag. Otherwise they would fill in the offer's own stats and state.
    isGraphicsOnly = true;
    Initialize(newOffer);
    const auto things = Thing::Of(reward);
    // With a single item the card names and shows what was received, in place of the offer it came
    // from.
    if (things.size() == 1 && things.front().isItem()) {
        titleText->text = things.front().name();
        if (extraText) extraText->text = "";
        rewardsWidget->Initialize(reward);
    }
    std::vector<std::string> items;
    for (const auto& [id, count] : reward.itemRewards) items.push_back(id);
    statComparison->Init(items);
    // Nothing shows these again, since UpdateState does nothing on such a card.
    for (SceneObject* part : {&viewButton->object(), &offerButton->object(), info.get(), timer.get()})
        part->SetActive(false);
}

void StoreOfferWidget::ShowContents() {
    contents = OfferContents(storeOffer);
    titleText->text = contents.title;
    rewardsWidget->Initialize(contents, storeOffer.backgroundOverride, storeOffer.backgroundOverlay);
    viewButton->object().SetActive(contents.hasSeveral);  // that is worth a look
    // Both are hidden first, because the card can be initialised again with an offer that has
    // neither.
    badge->SetActive(false);
    kind->SetActive(false);
    // A card without a field for the extra text puts it on the badge. Should there be just one
    // thing, ShowKind writes over it afterwards.
    if (contents.isRandom && !extraText && !storeOffer.extraTextKey.empty())
        ShowBadge(Localisation::Text(storeOffer.extraTextKey), Style::ColourOf("ink"));
    if (const auto thing = contents.onlyThing()) ShowKind(*thing);
}

void StoreOfferWidget::ShowKind(const Thing& thing) {
    ShowBadge(thing.isItem() ? thing.badge() : thing.name(), thing.ground());
    const auto part = thing.part();
    if (!part) return;
    kindText->text = Localisation::Text("Parts/" + NameOf(part->type));
    kind->SetActive(true);
    if (storeOffer.offerSpace == 1) MoveFromStats();
}

// On a small card they stand at the right of the picture.
void StoreOfferWidget::MoveFromStats() const {
    constexpr float margin = 68;
    const ThingPicture& shown = *rewardsWidget->picture;
    for (const Graphic* picture : std::initializer_list<const Graphic*>{&*shown.picture, &*shown.model})
        picture->rectangle().offsetMax.x = -margin;
}

void StoreOfferWidget::ShowBadge(std::string text, const Colour& ground) {
    // Over a third of the way to the ink colour: a channel of 1 with ink at 0 becomes 0.65.
    constexpr float darkness = 0.35f;  // so that its text can be read
    badgeText->text = std::move(text);
    badge->Find<Plate>()->colour = Lerp(ground, Style::ColourOf("ink"), darkness);
    badge->SetActive(true);
}

void StoreOfferWidget::UpdateStats() {
    if (!contents.reward || isGraphicsOnly) return;
    std::vector<std::string> items;
    // What a random reward will give is not settled, so there is nothing to compare and the list
    // stays empty.
    if (!contents.isRandom)
        for (const auto& [id, count] : contents.reward->itemRewards) items.push_back(id);
    // A card with an extra text field has room for several comparisons, the others for a single
    // one. The empty list is still passed on, so that an earlier comparison does not stay.
    const bool hasRoom = extraText || items.size() == 1;
    if (!hasRoom) items.clear();
    statComparison->Init(items);
}

// The picture of a large card has all the room that the words below it leave.
void StoreOfferWidget::MakeRoom() const {
    constexpr float extraHeight = 28, titleHeight = 132;  // with the button
    const auto place = [](const auto& part) -> Rectangle& {
        return *part->object().template Find<Rectangle>();
    };
    // The parts are stacked from the bottom up. With stats 40 high and an extra text, that text
    // moves to 40, the title to 68, and the picture begins at 200. OnFrame repeats this, as the
    // height of the stats can change. It needs extraText, which the caller checks.
    float height = statComparison->object().Find<LineLayout>()->preferredSize().y;
    place(extraText).shift.y = height;
    if (!extraText->text.empty()) height += extraHeight;
    place(titleText).shift.y = height;
    place(rewardsWidget).offsetMin.y = titleHeight + height;
}

void StoreOfferWidget::OnFrame() {
    const double now = Application::Current().clock.unscaledTime;
    if (now >= nextUpdate) UpdateState();
    if (extraText) MakeRoom();
}

void StoreOfferWidget::UpdateState() {
    if (isGraphicsOnly) return;
    nextUpdate = Application::Current().clock.unscaledTime + 1;
    const auto* current = StoreManager::FindCurrentOffer(storeOffer);
    if (!current) return;  // the screen is about to remove it
    // Takes over what has changed since the last second, such as the end of a cooldown, before the
    // state is worked out from it.
    storeOffer = *current;
    const auto clocks = StoreManager::Clocks::Now();
    const OfferState state = StoreManager::GetOfferState(storeOffer, clocks);
    const auto countdown = [](TimeSpan span) { return Utils::TimeUtil::ToUIString(span, -4, true); };
    const auto left = StoreManager::GetTimeLeft(storeOffer, clocks);
    timer->SetActive(storeOffer.offerType == OfferType::Flash && left);
    // The timer was switched on just above only if there is time left, so `left` has a value here.
    if (timer->isActiveItself()) timerText->text = countdown(*left);
    if (state == OfferState::Bought)
        infoText->text = Localisation::Text("Menus/Store/Bought");
    else if (state == OfferState::Locked)
        infoText->text = Localisation::Text(
            "Menus/Store/OpenIn", {{"TIME", countdown(storeOffer.cooldownEndTime - clocks.server)}});
    else
        infoText->text = "";
    // Info and button exclude each other: one of them is visible in every state.
    info->SetActive(state != OfferState::Open);
    offerButton->object().SetActive(state == OfferState::Open);
    buttonText->text = storeOffer.isFree() && storeOffer.purchaseAmount > 0
                           ? Localisation::Text("Menus/Store/Claim")
                           : storeOffer.price.ToStringWithSprites();
}

bool StoreOfferWidget::isOver() const {
    // Without the server's time nothing counts as over, as the time left could not be judged.
    return Utils::TimeUtil::hasServerTime() &&
           (!StoreManager::FindCurrentOffer(storeOffer) ||
            !StoreManager::GetTimeLeft(storeOffer, StoreManager::Clocks::Now()));
}

void StoreOfferWidget::OnClickBuy() {
    if (!Utils::TimeUtil::hasServerTime()) {
        GenericErrorPopup::Open()->Init(Localisation::Text("Errors/Connect"),
                                        Localisation::Text("Errors/ConnectDetails"));
    } else if (storeOffer.offerType == OfferType::FreeBox) {
        if (StoreManager::TakeFreeBox(storeOffer)) LootBoxPopup::Open()->Init();
    } else if (const auto purchase = StoreManager::TakeOffer(storeOffer)) {
        if (!storeOffer.isFree()) ReportPurchase();
        if (storeOffer.offerType == OfferType::Freebie)
            LootBoxRewardPopup::Open()->Init(purchase->result, storeOffer.nameLocKey);
        else
            onPurchaseComplete(*purchase);
    } else if (!Service<ZarvoNet::Qrux::Wallet>().CanAfford(storeOffer.price)) {
        const auto reward = CSVRewardManager::GetReward(storeOffer.rewardKey);
        // The wanted reward goes along, so that a player who is buying money is not sent to pay
        // with that same money. A key without a reward passes an empty one.
        ShowStoreOffersPopup::Open()->InitGetCurrencyOffer(storeOffer.price, reward.value_or(Reward()));
    }
    // Done after every outcome, so that the button changes at once and not up to a second later.
    UpdateState();
}

void StoreOfferWidget::ReportPurchase() const {
    // The names are bound by position, so they rely on the order of the members of Price.
    const auto& [soft, hard] = storeOffer.price;
    const auto clocks = StoreManager::Clocks::Now();
    // A price with both parts is reported by its hard one: 500 soft and 20 hard is sent as 20.
    // Where the card stands is found from its parents, as the same widget serves popups and the
    // store.
    Analytics::PurchaseForGameCurrency({.productId = storeOffer.nameLocKey,
                                        .isForHardCurrency = hard > 0,
                                        .price = hard > 0 ? hard : soft,
                                        .localWeek = StoreManager::GetWeekCalculation(clocks.serverLocal),
                                        .serverWeek = StoreManager::GetWeekCalculation(clocks.server)},
                                       object().FindInParents<Popup<>>() ? "popup" : "store_menu");
}

void StoreOfferWidget::OnClickView() {
    // A reward from the table is shown as it is. Otherwise the key is taken to name a loot box,
    // and one is made for the popup to show.
    if (const auto* reward = CSVRewardManager::GetCsvReward(storeOffer.rewardKey))
        return LootBoxInfoPopup::Open()->Init(*reward, storeOffer.nameLocKey);
    // Chance has decided already which bag TakeFreeBox gives.
    const auto bag = storeOffer.offerType == OfferType::FreeBox
                         ? Draw::AlwaysFor(storeOffer.nextTaking(), LootBoxManager::GetRandomFreeLootBox)
                         : LootBoxManager::ReceiveNewSpecificLootBox(storeOffer.rewardKey);
    // If no bag comes back, the click has no effect.
    if (bag) LootBoxInfoPopup::Open()->Init(*bag, true);
}
