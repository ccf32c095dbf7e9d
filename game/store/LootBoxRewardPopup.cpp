/*
 * Asks LootBoxManager to open a gear bag and lets the player turn the cards of what came out.
 * OpenBox shows the popup only when there is a result; Init then makes a card for each item and
 * hands over to OpenBag, which lets them fly out one after the other. From then on OnFrame reads
 * the state of the cards to choose between hint and claim button, and OnClickBack turns the rest
 * before it closes.
 */
#include "game/store/LootBoxRewardPopup.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/store/ShowStoreOffersPopup.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(LootBoxRewardPopup)

void LootBoxRewardPopup::OpenBox(const std::optional<LootBoxManager::LootBox>& box) {
    if (!box) return;
    const Price price{0, LootBoxManager::GetInstantOpenLootBoxCost(*box)};
    const std::string bagNameKey = box->nameLocalizeKey;  // the bag goes when it opens
    const auto result =
        box->isAssigned() ? LootBoxManager::OpenCurrentBox() : LootBoxManager::OpenTemporaryBox();
    // A bag that does not open leads to the currency offers only when the wallet cannot cover the
    // price. After a failure for another reason nothing is shown.
    if (result)
        Open()->Init(*result, bagNameKey);
    else if (!Service<ZarvoNet::Qrux::Wallet>().CanAfford(price))
        ShowStoreOffersPopup::Open()->InitGetCurrencyOffer(price);
}

void LootBoxRewardPopup::Init(const RewardResult& rewardResult, const std::string& bagNameKey) {
    title->text = Localisation::Text(bagNameKey);
    for (const auto& item : rewardResult.items) {
        SceneObject& card = Resources::Load<Template>("Store/RewardCard")->Instantiate(cards.get());
        rewardCards.emplace_back(*card.Find<LootBoxRewardPopupReward>());
        rewardCards.back()->Initialize(item);
        rewardCards.back()->bag->texture =
            Resources::Load<Texture>(ThingPicture::PictureOf(rewardResult.boxRarity));
    }
    // Comes after the loop, because OpenBag works out the flight of each card from the number of
    // cards.
    OpenBag(rewardResult.boxRarity);
}

// However many there are, they stand in one row on the screen.
void LootBoxRewardPopup::FitCards() {
    const float room = object().Find<Rectangle>()->size().x - 2 * Style::Number("margin");
    const float wanted = cards->Find<LineLayout>()->preferredSize().x;
    // The row is made smaller but never larger: a room of 1000 and a row of 1250 give 0.8, a row
    // of 500 gives 1. The lower bound of 1 keeps an empty row from dividing by zero.
    const float scale = std::min(room / std::max(wanted, 1.f), 1.f);
    cards->transform.SetLocalScale({scale, scale, 1});
}

// The cards stand in their places from the beginning and only come from the bag, so whatever happens to the
// animation, they can be turned.
void LootBoxRewardPopup::OpenBag(LootBoxManager::BoxRarity rarity) {
    constexpr double openTime = 0.4;
    gearBox->SetBoxRarity(rarity);
    gearBox->PlayAnimation(openTime);
    const float middle = static_cast<float>(rewardCards.size() - 1) / 2;
    for (size_t i = 0; i < rewardCards.size(); ++i) {
        constexpr float distance = 240;
        auto& place = *rewardCards[i]->object().Find<Rectangle>();
        // Leads from the card's place back to the middle of the row: of three cards the shifts are
        // 240, 0 and -240. They start after 0.4, 0.8 and 1.2 seconds.
        const Vector2 bag{(middle - static_cast<float>(i)) * distance, -330};
        const double start = openTime + 0.4 * static_cast<double>(i);
        // Set at once, since the animation begins only at its start time and the card would stand
        // there in full until then.
        place.shift = bag;
        place.object().transform.SetLocalScale({0, 0, 1});
        Animate(*this).Unscaled().At(start).Change(place, &Rectangle::shift, {bag, Vector2(0, 0)}, 0.8,
                                                   Ease::QuintInOut);
        Animate(*this).Unscaled().At(start).Scale(place.object(), {0, 1}, 0.8, Ease::QuintInOut);
    }
}

bool LootBoxRewardPopup::areCardsOpen() const {
    return std::ranges::all_of(rewardCards, [](const auto& card) { return card->isOpen(); });
}

void LootBoxRewardPopup::OnClickBack() {
    // A card in the middle of its turn is open but not yet seen, so a click at that moment neither
    // closes the popup nor turns the card again.
    if (std::ranges::all_of(rewardCards, [](const auto& card) { return card->isSeen(); }))
        return Popup::OnClickBack();
    for (const auto& card : rewardCards) {
        if (card->isOpen()) continue;
        // Flight and turning both write the scale of the card, so the flight has to end, with the
        // card in its place, before the turning starts.
        SceneObject& place = card->object();
        StopAnimations(place);  // it may be on its way out of the bag
        place.Find<Rectangle>()->shift = {0, 0};
        place.transform.SetLocalScale({1, 1, 1});
        card->OnClickOpenCard();
    }
}

void LootBoxRewardPopup::OnFrame() {
    FitCards();
    claimButton->SetActive(areCardsOpen());
    hint->SetActive(!areCardsOpen());
}
