/*
 * Offers gear bags for watching advertisements, a limited number in each period. The end of the
 * period and the number watched are kept in the preferences, so they outlast a restart. After a
 * video GetReward hands out the bag and Count notes it; isPeriodOver tells both Count and
 * rewardedLeft whether the stored number still holds.
 */
#include "game/store/MainMenuRewardedAdButton.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Reward.h"
#include "game/economy/Wallet.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"
#include "game/services/GameABTests.h"
#include "game/store/LootBoxRewardPopup.h"

#include <charconv>

using Engine::DateTime;
using Engine::TimeSpan;

ENGINE_TYPE(MainMenuRewardedAdButton)

namespace {

constexpr const char* resetTimeKey = "rewarded_main_reset_time";
constexpr const char* rewardedCounterKey = "rewarded_main_counter";

Engine::Preferences& preferences() {
    return Engine::Application::Current().preferences;
}

// By the server's clock; long ago when no advertisement has been watched since.
DateTime resetTime() {
    const std::string text = preferences().GetText(resetTimeKey);
    int64_t number = 0;
    // Text that is not a number, an empty one included, leaves the 0 in place, and that gives a
    // time long past.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return DateTime::FromNumber(number);
}

TimeSpan period() {
    const auto& ads = GameABTests::ads;
    // The minutes are turned into seconds: 2 hours and 30 minutes become 7200 + 1800 seconds.
    return TimeSpan::Hours(ads.mainMenuRewardedResetHours.Get()) +
           TimeSpan::Seconds(60 * ads.mainMenuRewardedResetMinutes.Get());
}

// One that ends too late began while the clock was ahead.
bool isPeriodOver() {
    // With a period of 4 hours, 3 hours left means that it still runs, and 0 or less that it is
    // over. 9 hours left counts as over too, because no period starts with more than its full
    // length.
    const TimeSpan left = resetTime() - Utils::TimeUtil::serverTime();
    return left <= TimeSpan() || left > period();
}

}  // namespace

// The stored number is not cleared when the period ends, only passed over: of 5 with 3 watched 2
// are left, and after the end 5 again.
int MainMenuRewardedAdButton::rewardedLeft() {
    return GameABTests::ads.mainMenuRewardedMaxAds.Get() -
           (isPeriodOver() ? 0 : preferences().GetInt(rewardedCounterKey));
}

void MainMenuRewardedAdButton::OnFrame() {
    // Without the server's time nobody can tell whether the period is over, so the button stays
    // away.
    button->object().SetActive(Utils::TimeUtil::hasServerTime() && rewardedLeft() > 0 &&
                               Engine::Service<AdsManager>().IsRewardedAvailable());
    amountLabel->text = *debugShowsText ? std::to_string(rewardedLeft()) : "";
    timerLabel->text =
        *debugShowsText && !isPeriodOver()
            ? Utils::TimeUtil::ToUIString(resetTime() - Utils::TimeUtil::serverTime(), -10, true)
            : "";
}

void MainMenuRewardedAdButton::Reset() {
    preferences().Remove(resetTimeKey);
    preferences().Remove(rewardedCounterKey);
    preferences().Save();
}

void MainMenuRewardedAdButton::OnClickWatchVideo() {
    Engine::Service<AdsManager>().RewardedMainMenu().Done(*this, [] {
        GetReward();
        Count();
    });
}

void MainMenuRewardedAdButton::Count() {
    // The first video after the end starts a new period: watched at 10:00 with a period of 4
    // hours, it sets the end to 14:00 and the count to 1. One at 11:00 only raises the count to 2.
    if (isPeriodOver()) {
        const DateTime end = Utils::TimeUtil::serverTime() + period();
        preferences().SetText(resetTimeKey, std::to_string(end.ToNumber()));
        preferences().SetInt(rewardedCounterKey, 0);
    }
    preferences().SetInt(rewardedCounterKey, preferences().GetInt(rewardedCounterKey) + 1);
    preferences().Save();
}

void MainMenuRewardedAdButton::GetReward() {
    const auto bag = LootBoxManager::ReceiveNewSpecificLootBox("rewarded_box");
    const auto reward = bag ? bag->GetReward() : std::nullopt;
    // Without a bag there is no reward either, so below this line the bag can be used unchecked.
    if (!reward) return;
    auto result = Engine::Service<ZarvoNet::Qrux::Wallet>().BuyReward(
        *reward, {}, "main_menu_watch_ad_loot_box_reward_" + bag->internalNameKey);
    // Init takes the look of the bag and the cloth on the cards from this, so it has to be set
    // before.
    result.boxRarity = bag->rarityEnum;
    LootBoxRewardPopup::Open()->Init(result, bag->nameLocalizeKey);
    Analytics::EventWithoutParameters("rewarded_box_claimed");
}
