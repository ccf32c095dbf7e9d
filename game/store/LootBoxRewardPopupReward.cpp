/*
 * Runs one card out of a gear bag: Initialize fills it from an item, OnFrame lets its back sway
 * and OnClickOpenCard turns it once. The flag wasOpened is set when the turn begins, which ends
 * the swaying and makes isOpen true, while isSeen waits until the front has nearly its full width.
 */
#include "game/store/LootBoxRewardPopupReward.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/Reward.h"
#include "game/economy/StoreManager.h"
#include "game/economy/records/Equipment.h"
#include "game/store/DetailComparisonPopup.h"

#include <cmath>
#include <numeric>

using namespace Engine;

ENGINE_TYPE(LootBoxRewardPopupReward)

namespace {

// The differences of the single stats are added up, so a gain can outweigh a loss: +5, -2 and -2
// make 1, which is better. A sum of 0 is not.
bool IsBetterThanEquipped(const BikePart& part) {
    const auto& bike = UserDataManager::Get<ZarvoNet::Qrux::UserData::Equipment>().data.bike;
    const auto stats = StoreManager::CompareParts(part, *bike.GetPart(part.type));
    return std::accumulate(stats.begin(), stats.end(), 0,
                           [](int sum, const auto& stat) { return sum + stat.difference; }) > 0;
}

}  // namespace

void LootBoxRewardPopupReward::Initialize(const RewardResult::ItemResult& newItem) {
    item = newItem;
    const bool isExperience = item.experience > 0;
    // Experience of 250 gives 250 here; an item without experience has 0 and still counts as 1.
    const Thing thing{item.id, std::max(item.experience, 1)};
    picture->Show(thing);
    prefixRewardNameLabel->text = thing.kind();
    nameRewardNameLabel->text = isExperience ? Localisation::Text("Menus/Bags/Experience") : thing.name();
    // Experience borrows the label for duplicates to show the name of the thing, because the name
    // label already holds the word for experience.
    duplicate->SetActive(item.isDuplicate || isExperience);
    duplicateLabel->text =
        isExperience ? thing.name()
                     : Localisation::Text(
                           "Menus/Bags/Duplicate",
                           {{"MONEY", Reward(item.duplicateSoftCurrency, 0, 0).ToStringWithSpritesSoft()}});
    part = BikePartManager::GetBikePart(item.id);
    infoButton->SetActive(part && !item.isDuplicate);
}

void LootBoxRewardPopupReward::OnFrame() {
    // Compared anew on each frame, so the arrow follows when the player fits another part
    // meanwhile.
    betterArrow->SetActive(part && IsBetterThanEquipped(*part));
    if (wasOpened) return;
    // A closed card sways, each a little later than its neighbour, so that one wants to press it.
    constexpr double angle = 2.5, speed = 3.4;  // degrees, and radians in a second
    // A card 300 further to the right lags by one radian, which at this speed is about 0.3
    // seconds.
    const double delay = static_cast<double>(object().Find<Rectangle>()->position().x) / 300;
    const double swing = std::sin(Application::Current().clock.unscaledTime * speed - delay);
    back->transform.SetLocalRotation(AngleAxis(static_cast<float>(angle * swing), {0, 0, 1}));
}

bool LootBoxRewardPopupReward::isSeen() const {
    // The front comes up halfway through the turn, when the card has no width, so being active is
    // not enough. The scale also tells when a card is still small.
    return front->isActiveItself() && object().transform.localScale().x > 0.99f;
}

void LootBoxRewardPopupReward::OnClickOpenCard() {
    if (std::exchange(wasOpened, true)) return;
    // The width goes from 1 to 0 and back, and the sides change where it is 0: a share of 0.25
    // shows the back at half its width, 0.75 the front at half.
    Animate(*this).Unscaled().Run(0.3, Ease::Linear, [this](float share) {
        front->SetActive(share > 0.5f);
        back->SetActive(share <= 0.5f);
        object().transform.SetLocalScale({std::abs(1 - 2 * share), 1, 1});
    });
}

void LootBoxRewardPopupReward::OnClickInformation() {
    DetailComparisonPopup::Open()->Init(item.id);
}
