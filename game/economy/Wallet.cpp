/*
 * Keeps the player's money and items, and gives and takes them. Changes go through ChangeSoft,
 * ChangeHard and ChangeItem as amounts earned, bought or spent, and analytics events follow for
 * those that name a source. Experience is counted as an item as well, and is kept in step with the
 * separate PlayerProgression record. Load must have finished before Save accepts anything.
 */
#include "game/economy/Wallet.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Reward.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/FileUtil.h"
#include "game/services/Analytics.h"

#include <algorithm>

using Engine::Promise;
using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace ZarvoNet::Qrux {
namespace {

using CurrencyType = Analytics::CurrencyType;

void ShowGarageBadge() {
    auto& preferences = Engine::Application::Current().preferences;
    preferences.SetInt(Wallet::unseenItemsKey, 1);
    preferences.Save();
}

}  // namespace

Utils::Path Wallet::savePath() {
    return GamePaths::userData().WithFileName("Unencrypted-Wallet.qrux");
}

// --- The file

Promise<> Wallet::Load(Engine::Component& listener) {
    // Cleared before the wait below, so nobody sees the former contents while the file is being
    // read.
    Engine::Service<Wallet>() = {};  // it may be somebody else's
    Wallet loaded;
    try {
        loaded = co_await Utils::FileUtil::LoadRecord<Wallet>(listener, savePath());
        loaded.SendAgain();
    } catch (const Engine::Rejection&) {
        // There is none yet, or none that can be read.
    }
    // Set even when there was no file to read; otherwise Save would refuse a new player's wallet.
    loaded.hasLoaded = true;
    Engine::Service<Wallet>() = std::move(loaded);
}

Promise<> Wallet::Save() {
    if (!hasLoaded) return Promise<>::Rejected("The wallet is not loaded yet");
    return Utils::FileUtil::SaveRecord(savePath(), *this);
}

// --- What he has, earns and buys

bool Wallet::OwnsZone(int zone) const {
    return CareerManager::debug().unlockAllZones || OwnsItem(ZoneItem(zone));
}

void Wallet::EarnSoft(int64_t amount, const std::string& source) {
    // Changed first, so that the event carries the total earned including this amount.
    ChangeSoft({.earned = amount});
    if (!source.empty())
        Analytics::EventPlayerEarnings(CurrencyType::soft_currency, amount, soft.earned, source);
}

void Wallet::EarnHard(int64_t amount, const std::string& source) {
    ChangeHard({.earned = amount});
    if (!source.empty())
        Analytics::EventPlayerEarnings(CurrencyType::hard_currency, amount, hard.earned, source);
}

void Wallet::EarnItems(std::string_view id, int64_t count, const std::string& source) {
    ChangeItem(id, {.earned = count});
    if (!source.empty()) Analytics::EventReceivedItem(id, count, source);
}

void Wallet::BuyItems(std::string_view id, int64_t count, const std::string& source) {
    ChangeItem(id, {.bought = count});
    if (!source.empty()) Analytics::EventReceivedItem(id, count, source);
}

void Wallet::BuyItems(std::string_view id, const Price& price, int64_t count, const std::string& source) {
    // The price is for the lot and is not multiplied by count.
    Pay(price);
    BuyItems(id, count, source);
}

void Wallet::SpendItems(std::string_view id, int64_t count) {
    // An item without an entry is passed over, so that none comes into being with nothing but a
    // spent count.
    if (items.contains(id)) ChangeItem(id, {.spent = count});
}

void Wallet::Pay(const Price& price) {
    if (price.soft > 0) SpendSoft(price.soft);
    if (price.hard > 0) SpendHard(price.hard);
}

// --- Rewards

// The balance that goes with it is that after paying.
void Wallet::ReportPurchase(const Reward& reward, const Price& price, const std::string& source) const {
    // Reads the balance at the time of the call, so call it after Pay.
    const auto report = [&](CurrencyType currency, int paid, int64_t balance) {
        Analytics::EventPlayerPurchase(currency, paid, reward.ToString(), source, balance);
    };
    // A price in both currencies fits neither case and is reported as a combination, without
    // amounts.
    if (price.soft > 0 && price.hard <= 0)
        report(CurrencyType::soft_currency, price.soft, softAmount());
    else if (price.hard > 0 && price.soft <= 0)
        report(CurrencyType::hard_currency, price.hard, hardAmount());
    else
        report(CurrencyType::combination_currency, 0, 0);
}

void Wallet::EarnExperience(int64_t xp) {
    // What he has gained before the wallet counted it is the same on all of his devices.
    if (!items.contains(experienceItem))
        CountOnce("experience_so_far", [&] {
            // The count starts from what the progression already holds, so this must run before
            // new experience is added there.
            ChangeItem(experienceItem, {.earned = UserDataManager::Get<PlayerProgression>().data.totalXp()});
        });
    // An amount of 0 only starts the count.
    if (xp > 0) ChangeItem(experienceItem, {.earned = xp});
}

void Wallet::OnSynchronized(bool wasEmptied) {
    FollowExperience();
    if (wasEmptied) BeginAnew();
}

// He has nothing more of what he rides and wears.
void Wallet::BeginAnew() {
    Equipment& equipment = UserDataManager::Get<Equipment>().data;
    const auto isOwned = [this](const auto& part) { return OwnsItem(part.second); };
    // A single part that he still owns is enough to keep everything; otherwise rider and bike are
    // both reset, and the start equipment fills the gap.
    if (std::ranges::none_of(equipment.bike.bikePartsIds, isOwned)) equipment = {};
    TakeStartEquipment();
}

// Other devices have brought the player on, too.
void Wallet::FollowExperience() const {
    auto& progression = UserDataManager::Get<PlayerProgression>();
    // As long as the wallet has no count of its own, the progression is the only source and must
    // not be overwritten with nothing.
    if (!items.contains(experienceItem) || !progression.isLoaded()) return;
    if (progression.data.SetTotalXp(NumItems(experienceItem))) progression.Save();
}

void Wallet::AddExperience(int xp) {
    if (xp <= 0) return;
    // Comes before AddXp. With 120 in the progression and 30 gained, a new count becomes 120 + 30
    // = 150, as the progression does. The other way round it would start at 150 and reach 180.
    EarnExperience(xp);
    auto& progression = UserDataManager::Get<PlayerProgression>();
    progression.data.AddXp(xp);
    progression.Save();
}

void Wallet::GivePresent(const std::string& name, const Price& money) {
    // The present's name is itself kept as an item, which serves as the receipt.
    if (OwnsItem(name)) return;
    Once(name, [&] {
        EarnItems(name, 1);
        if (money.soft > 0) EarnSoft(money.soft, name);
        if (money.hard > 0) EarnHard(money.hard, name);
    });
    Save();
    Synchronize();
}

// Unlike BuyReward, this pays nothing for duplicates and does not call Save itself.
void Wallet::EarnReward(const Reward& reward, const std::string& source) {
    if (reward.soft > 0) EarnSoft(reward.soft, source);
    if (reward.hard > 0) EarnHard(reward.hard, source);
    AddExperience(reward.xp);
    for (const auto& [id, count] : reward.itemRewards) EarnItems(id, count, source);
    if (!reward.itemRewards.empty()) ShowGarageBadge();
}

RewardResult Wallet::BuyReward(const Reward& reward, const Price& price, const std::string& source) {
    RewardResult result;
    // An empty reward returns before anything is paid.
    if (reward.isEmpty()) return result;
    Pay(price);
    if (!price.isZero()) ReportPurchase(reward, price, source);
    // Money that came with something paid for was bought, other money earned.
    const auto giveSoft = [&](int amount, const std::string& from) {
        if (amount > 0) price.isZero() ? EarnSoft(amount, from) : BuySoft(amount);
    };
    giveSoft(reward.soft, source);
    if (reward.hard > 0) price.isZero() ? EarnHard(reward.hard, source) : BuyHard(reward.hard);
    if (reward.xp > 0) {
        AddExperience(reward.xp);
        result.items.push_back({.id = RewardResult::experienceId, .experience = reward.xp});
    }
    for (const auto& [id, count] : reward.itemRewards) {
        // Asked before the item is added, or every item would pass for a duplicate.
        const bool isDuplicate = OwnsItem(id);
        const int compensation = isDuplicate ? Reward::GetSoftCurrencyForDuplicate(id) : 0;
        // A duplicate is still counted; the soft currency comes on top of it.
        BuyItems(id, count, source);
        giveSoft(compensation, source + "duplicate_of_item_" + id);
        result.AddItem(id, isDuplicate, compensation);
    }
    if (!reward.itemRewards.empty()) ShowGarageBadge();
    Save();
    return result;
}

// Can be called again at any time: it gives only what is not owned, and replaces the rider or the
// bike only where the present one is not valid.
void Wallet::TakeStartEquipment() {
    const std::string source = startGift;
    auto& equipment = UserDataManager::Get<Equipment>();
    bool hasChanged = false;
    const auto give = [&](const std::string& id) {
        // A slot of the basic set may be empty.
        if (id.empty() || OwnsItem(id)) return;
        // Each item is counted under a name of its own, so one that is added to the set later can
        // still be given.
        CountOnce(source + '_' + id, [&] { EarnItems(id, 1, source); });
        hasChanged = true;
    };
    const auto rider = Equipment::Rider::CreateBasic();
    const auto bike = Equipment::Bike::CreateBasic();
    if (!equipment.data.hasValidRiderAndGearSet()) equipment.data.rider = rider;
    if (!equipment.data.hasValidBike()) equipment.data.bike = bike;
    give(ZoneItem(1));
    for (const auto* ids : {&rider.riderGearDecal, &rider.riderGearSetDecalStashed})
        for (const auto& [type, id] : *ids) give(id);
    for (const auto& [type, id] : bike.bikePartsIds) give(id);
    // Compares the counters and not the balance: whoever has earned 200 and spent them again is no
    // beginner.
    if (soft == Currency() && hard == Currency()) {
        Once(source, [&] {
            EarnHard(50, source);
            EarnSoft(200, source);
        });
        // From now on it is counted here, before a second device can take it for older than the wallet.
        if (UserDataManager::isAccountKnown() &&
            UserDataManager::Get<PlayerProgression>().data.totalXp() == 0)
            EarnExperience(0);
        hasChanged = true;
    }
    // These two go to everyone who lacks them, whatever money he has had. They must come before
    // the check of hasChanged below.
    give("rough_sand");
    give("autumn_green");
    equipment.Save();
    if (hasChanged) Save();
}

}  // namespace ZarvoNet::Qrux
