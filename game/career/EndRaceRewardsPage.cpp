/*
 * Shows what a race has paid, first as things stood before it and then counting up. Initialize
 * stores the payment, sets the bar and the total to their old values and makes a card for each
 * kind of item. Show starts CountUp, which relies on those values: experience first, then
 * currency, each skipped if nothing was gained.
 */
#include "game/career/EndRaceRewardsPage.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "game/economy/Wallet.h"
#include "game/foundation/NumberUtil.h"
#include "game/store/DisplayItemWidget.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using Utils::NumberUtil::FormatNumber;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::PlayerProgression;

ENGINE_TYPE(EndRaceRewardsPage)

void EndRaceRewardsPage::Initialize(const CareerMode::Payment& payment) {
    xpProgress = payment.xpProgress;
    softCurrency = payment.reward.soft;
    const bool hasXPOrSoft = xpProgress.xpGained > 0 || softCurrency > 0;
    const int parts = static_cast<int>(payment.reward.itemRewards.size());
    hasParts = parts > 0;
    panel->object().SetActive(hasXPOrSoft);
    xpRoot->SetActive(xpProgress.xpGained > 0);
    softRoot->SetActive(softCurrency > 0);
    newLevelLabel->object().SetActive(false);
    ShowLevel(xpProgress.levelBefore);
    xpSlider->value = PlayerProgression::ShareOfLevel(xpProgress.levelXpBefore, xpProgress.levelBefore);
    xpAwardedLabel->text = "+" + std::to_string(xpProgress.xpGained);
    softCurrencyAwardedLabel->text = "+" + std::to_string(softCurrency);
    // The wallet already holds the payment, so it is taken off again: with 1500 in it and 300
    // paid, the label starts at 1200.
    softCurrencyTotalLabel->text = FormatNumber(Service<Wallet>().softAmount() - softCurrency);
    MakeRoom(parts);
    for (const auto& [id, amount] : payment.reward.itemRewards)
        rewardBlueprint->Instantiate(&*rewardParent).Find<DisplayItemWidget>()->Init({id, amount});
}

SceneObject* EndRaceRewardsPage::equipButton() const {
    // The first card whose item is not yet taken decides, and without one the result is null,
    // which callers must expect.
    for (const auto& card : rewardParent->children())
        if (auto* item = card->Find<DisplayItemWidget>(); item && !item->isTaken()) return item->equipButton;
    return nullptr;
}

void EndRaceRewardsPage::MakeRoom(int parts) const {
    constexpr float whole = 1200, card = 372;
    constexpr int mostWithPictures = 1;
    // The panel gives way to at most two cards: 1200 wide without parts, 820 with one, 448 with
    // two or more.
    panel->SetWidth(whole - card * static_cast<float>(std::min(parts, 2)) - (parts > 0 ? 8.f : 0.f));
    if (parts <= mostWithPictures) return;
    for (SceneObject* picture : pictures) picture->SetActive(false);
    amounts->offsetMin.x = 32;
}

void EndRaceRewardsPage::ShowLevel(int level) const {
    levelLabel->text = std::to_string(level);
}

void EndRaceRewardsPage::Show() {
    StartRoutine(CountUp());
}

// One new level is shown, however many there are.
Routine EndRaceRewardsPage::CountUp() {
    constexpr double pause = 0.25, duration = 0.5;  // seconds
    // The ends are captured by value, since the animation still needs them after this call has
    // returned.
    const auto fill = [this](float from, float to) {
        return Animate(*this).Unscaled().Run(duration, Ease::CubicInOut, [this, from, to](float share) {
            xpSlider->value = std::lerp(from, to, share);
        });
    };
    if (xpProgress.xpGained > 0) {
        co_await UnscaledSeconds(pause);
        float from = xpSlider->value;
        // On a new level the bar runs in two parts. From 0.7 on level 3 to 0.2 on level 5 it fills
        // from 0.7 to 1, the label changes to 5, and it fills again from 0 to 0.2.
        if (xpProgress.didLevelUp()) {
            co_await fill(from, 1);
            from = 0;
            ShowLevel(xpProgress.levelAfter);
            newLevelLabel->text = Localisation::Text("Menus/EndRace/NewLevel",
                                                     {{"LEVEL", std::to_string(xpProgress.levelAfter)}});
            newLevelLabel->object().SetActive(true);
            Animate(*this).Unscaled().Scale(newLevelLabel->object(), {1.6f, 1}, 0.26, Ease::BounceOut);
        }
        co_await fill(from, PlayerProgression::ShareOfLevel(xpProgress.levelXpAfter, xpProgress.levelAfter));
    }
    if (softCurrency < 1) co_return;
    co_await UnscaledSeconds(pause);
    const auto total = static_cast<float>(Service<Wallet>().softAmount());
    co_await Animate(*this).Unscaled().Run(duration, Ease::CubicOut, [this, total](float share) {
        // The missing part shrinks from the whole payment to 0. With a total of 1500 and 300 paid,
        // a share of 0.5 leaves 150 missing and shows 1350, and the end is exactly the total.
        const float missing = (1 - share) * static_cast<float>(softCurrency);
        softCurrencyTotalLabel->text = FormatNumber(std::lround(total - missing));
    });
}
