#include "game/economy/Wallet.h"

#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Reward.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/Analytics.h"

#include <algorithm>

using Engine::Promise;
using Utils::TimeUtil::IsOlderThanSeconds;
using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace ZarvoNet::Qrux {
namespace {

constexpr float syncIntervalSeconds = 300;
constexpr float pageRetrySeconds = 3;
constexpr float retrySeconds = 7;
constexpr int failuresPerCursor = 3;

using CurrencyType = Analytics::CurrencyType;
using Counters = API::Qrux::SynchronizeWallet::Currency;

Counters ToCounters(const Wallet::Currency& currency) {
    return {currency.earned, currency.spent, currency.bought};
}

/// Takes the larger of each counter; whether one was larger.
bool Merge(Wallet::Currency& mine, const Counters& other) {
    const Wallet::Currency merged{std::max(mine.earned, other.earned), std::max(mine.spent, other.spent),
                                  std::max(mine.bought, other.bought)};
    const bool hasChanged =
        merged.earned > mine.earned || merged.spent > mine.spent || merged.bought > mine.bought;
    mine = merged;
    return hasChanged;
}

void AddOnce(std::vector<std::string>& ids, std::string_view id) {
    if (std::ranges::find(ids, id) == ids.end()) ids.emplace_back(id);
}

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
    const Utils::Path file = savePath();
    Engine::Service<Wallet>() = {};  // it may be somebody else's
    Wallet loaded;
    try {
        loaded = co_await Utils::FileUtil::LoadJsonFile<Wallet>(listener, file);
        loaded.SendAgain();
    } catch (const Engine::Rejection& rejection) {
        if (file.Exists()) {
            Engine::Log::Error("Failed to load wallet: " + rejection.failure.message);
            Utils::FileUtil::SetAside(file);
        }
    }
    loaded.hasLoaded = true;
    Engine::Service<Wallet>() = std::move(loaded);
}

Promise<> Wallet::Save() {
    if (!hasLoaded) return Promise<>::Rejected("The wallet is not loaded yet");
    return Utils::FileUtil::SaveJsonFile(savePath(), *this);
}

// --- The server

bool Wallet::isTimeToSynchronize() const {
    if (!hasLoaded || !Engine::Service<GlobalSettings>().isLoggedIn() || isSynchronizing()) return false;
    if (itemsCursor) return IsOlderThanSeconds(lastRequestFailureTime, pageRetrySeconds);
    return IsOlderThanSeconds(lastSyncTime, syncIntervalSeconds) &&
           IsOlderThanSeconds(lastRequestFailureTime, retrySeconds);
}

Promise<> Wallet::Synchronize() {
    if (!hasLoaded || !Engine::Service<GlobalSettings>().isLoggedIn())
        return Promise<>::Rejected("There is no wallet to synchronise");
    if (!isSynchronizing()) synchronizing = Exchange(Engine::Application::Current().helper());
    return *synchronizing;
}

Promise<> Wallet::Exchange(Engine::Component& helper) {
    const std::string owner = Engine::Service<GlobalSettings>().credential->userId;
    do {
        SynchronizeWallet::Request request{.soft = ToCounters(soft),
                                           .hard = ToCounters(hard),
                                           .rockets = ToCounters(rockets),
                                           .itemsCursor = itemsCursor,
                                           .modificationDate = modificationDate,
                                           .totalItemCount = static_cast<int>(items.size())};
        for (const std::string& id : newItems) {
            request.items.push_back({ToCounters(items[id]), id});
            AddOnce(uploadItems, id);
        }
        newItems.clear();
        isUploadingData = std::exchange(hasDataToUpload, false);
        try {
            const auto answer = co_await SynchronizeWallet::SendRequest(helper, request);
            const auto& player = Engine::Service<GlobalSettings>().credential;
            if (!player || player->userId != owner) co_return;  // this is another one's wallet now
            Take(answer);
        } catch (const Engine::Rejection&) {
            lastRequestFailureTime = Engine::Application::Current().clock.utcNow();
            if (++failureCount >= failuresPerCursor) itemsCursor.reset();
            SendAgain();
            throw;
        }
    } while (itemsCursor);
}

void Wallet::Take(const SynchronizeWallet::Response& answer) {
    lastSyncTime = Engine::Application::Current().clock.utcNow();
    failureCount = 0;
    isUploadingData = false;
    uploadItems.clear();
    bool hasChanged = std::exchange(modificationDate, answer.modificationDate) != answer.modificationDate;
    hasChanged |= Merge(soft, answer.soft);
    hasChanged |= Merge(hard, answer.hard);
    hasChanged |= Merge(rockets, answer.rockets);
    for (const SynchronizeWallet::Item& item : answer.items) {
        hasChanged |= !items.contains(item.id);
        hasChanged |= Merge(items[item.id], item);
    }
    itemsCursor = answer.itemsCursor;
    if (hasChanged) Save();
}

// What was on its way may not have arrived.
void Wallet::SendAgain() {
    hasDataToUpload |= std::exchange(isUploadingData, false);
    for (const std::string& id : std::exchange(uploadItems, {})) AddOnce(newItems, id);
}

// --- Counters

void Wallet::Raise(int64_t& counter, int64_t amount) {
    counter += amount;
    hasDataToUpload = true;
}

Wallet::Currency& Wallet::ChangeItem(std::string_view id) {
    AddOnce(newItems, id);
    return items[id];
}

int64_t Wallet::NumItems(std::string_view id) const {
    const auto found = items.find(id);
    return found == items.end() ? 0 : found->second.amount();
}

bool Wallet::OwnsZone(int zone) const {
    return CareerManager::debug().unlockAllZones || OwnsItem(ZoneItem(zone));
}

void Wallet::EarnSoft(int64_t amount, const std::string& source) {
    Raise(soft.earned, amount);
    if (!source.empty())
        Analytics::EventPlayerEarnings(CurrencyType::soft_currency, amount, soft.earned, source);
}

void Wallet::EarnHard(int64_t amount, const std::string& source) {
    Raise(hard.earned, amount);
    if (!source.empty())
        Analytics::EventPlayerEarnings(CurrencyType::hard_currency, amount, hard.earned, source);
}

void Wallet::EarnItems(std::string_view id, int64_t count, const std::string& source) {
    Raise(ChangeItem(id).earned, count);
    if (!source.empty()) Analytics::EventReceivedItem(id, count, source);
}

void Wallet::BuyItems(std::string_view id, int64_t count, const std::string& source) {
    Raise(ChangeItem(id).bought, count);
    if (!source.empty()) Analytics::EventReceivedItem(id, count, source);
}

void Wallet::BuyItems(std::string_view id, const Price& price, int64_t count, const std::string& source) {
    Pay(price);
    BuyItems(id, count, source);
}

void Wallet::SpendItems(std::string_view id, int64_t count) {
    if (items.contains(id)) Raise(ChangeItem(id).spent, count);
}

void Wallet::Pay(const Price& price) {
    if (price.soft > 0) SpendSoft(price.soft);
    if (price.hard > 0) SpendHard(price.hard);
}

// --- Rewards

// The balance that goes with it is that after paying.
void Wallet::ReportPurchase(const Reward& reward, const Price& price, const std::string& source) const {
    const auto report = [&](CurrencyType currency, int paid, int64_t balance) {
        Analytics::EventPlayerPurchase(currency, paid, reward.ToString(), source, balance);
    };
    if (price.soft > 0 && price.hard <= 0)
        report(CurrencyType::soft_currency, price.soft, softAmount());
    else if (price.hard > 0 && price.soft <= 0)
        report(CurrencyType::hard_currency, price.hard, hardAmount());
    else
        report(CurrencyType::combination_currency, 0, 0);
}

void Wallet::AddExperience(int xp) {
    if (xp <= 0) return;
    auto& progression = UserDataManager::Get<PlayerProgression>();
    progression.data.AddXp(xp);
    progression.Save();
}

void Wallet::GivePresent(const std::string& name, const Price& money) {
    if (OwnsItem(name)) return;
    EarnItems(name, 1);
    if (money.soft > 0) EarnSoft(money.soft, name);
    if (money.hard > 0) EarnHard(money.hard, name);
    Save();
    Synchronize();
}

void Wallet::EarnReward(const Reward& reward, const std::string& source) {
    if (reward.soft > 0) EarnSoft(reward.soft, source);
    if (reward.hard > 0) EarnHard(reward.hard, source);
    AddExperience(reward.xp);
    for (const auto& [id, count] : reward.itemRewards) EarnItems(id, count, source);
    if (!reward.itemRewards.empty()) ShowGarageBadge();
}

RewardResult Wallet::BuyReward(const Reward& reward, const Price& price, const std::string& source) {
    RewardResult result;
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
        const bool isDuplicate = OwnsItem(id);
        const int compensation = isDuplicate ? Reward::GetSoftCurrencyForDuplicate(id) : 0;
        BuyItems(id, count, source);
        giveSoft(compensation, source + "duplicate_of_item_" + id);
        result.AddItem(id, isDuplicate, compensation);
    }
    if (!reward.itemRewards.empty()) ShowGarageBadge();
    Save();
    return result;
}

void Wallet::TakeStartEquipment() {
    const std::string source = "startup_gift";
    auto& equipment = UserDataManager::Get<Equipment>();
    bool hasChanged = false;
    const auto give = [&](const std::string& id) {
        if (id.empty()) return;
        EarnItems(id, 1, source);
        hasChanged = true;
    };
    if (!OwnsZone(1)) give(ZoneItem(1));
    if (!equipment.data.hasValidRiderAndGearSet()) {
        const auto& rider = equipment.data.rider = Equipment::Rider::CreateBasic();
        for (const auto& [type, id] : rider.riderGearDecal) give(id);
        for (const auto& [type, id] : rider.riderGearSetDecalStashed) give(id);
    }
    if (!equipment.data.hasValidBike()) {
        equipment.data.bike = Equipment::Bike::CreateBasic();
        for (const auto& [type, id] : equipment.data.bike.bikePartsIds) give(id);
    }
    if (soft == Currency() && hard == Currency()) {
        EarnHard(50, source);
        EarnSoft(200, source);
        hasChanged = true;
    }
    if (!OwnsItem("rough_sand") || !OwnsItem("autumn_green")) {
        give("rough_sand");
        give("autumn_green");
    }
    if (!hasChanged) return;
    equipment.Save();
    Save();
}

}  // namespace ZarvoNet::Qrux
