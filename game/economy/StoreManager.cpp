/*
 * Works out which shop offers the player sees and lets him take them. LoadStoreOffers reads the
 * table, whose offers come round in a cycle of weeks. UpdateStoreOffers picks those that fit the
 * customer and the clock and merges them into the saved record, which carries the counts, locks
 * and cooldowns. TakeOffer and TakeFreeBox start from that saved copy, make the change and then
 * update the record in Claim. Without a loaded table and record an update does nothing, and
 * without the server's time nothing can be taken.
 */
#include "game/economy/StoreManager.h"

#include "engine/core/PerRun.h"
#include "engine/data/Enum.h"
#include "engine/data/FormatError.h"
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/DesignTable.h"
#include "game/economy/Draw.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/economy/records/StoreInfo.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"
#include "game/services/GameABTests.h"

#include <algorithm>
#include <array>
#include <numeric>

using Engine::DateTime;
using Engine::TimeSpan;
using StringExt::ToLower;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::PlayerProgression;
using ZarvoNet::Qrux::UserData::Stats;
using ZarvoNet::Qrux::UserData::StoreInfo;

namespace StoreManager {
namespace {

constexpr TimeSpan day{TimeSpan::ticksPerDay};
constexpr TimeSpan cycle{7 * weeksTotal * TimeSpan::ticksPerDay};
constexpr std::array dayNames{"monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday"};

// The offers are the table as it was read, without anything about the player. The pop-ups wait
// here, unsaved, until TakePopupOffers collects them.
struct State {
    std::vector<StoreOffer> offers;
    std::vector<StoreOffer> showInPopupOffers;
};
Engine::PerRun<State> state;

auto& record() {
    return UserDataManager::Get<StoreInfo>();
}

// --- The table

template <class T>
using Words = std::vector<std::pair<std::string_view, T>>;

// The value of a cell that holds one of a few words; the first one, which is logged, for any other word.
template <class T>
T ReadWord(CSVReaderStreamingAssets& line, const Words<T>& words, const char* error) {
    // The cell is lowered before the search, so the words in the lists below must be in lower case
    // to be found at all.
    const std::string word = ToLower(line.GetNextString());
    const auto found = std::ranges::find(words, word, &std::pair<std::string_view, T>::first);
    if (found != words.end()) return found->second;
    Engine::Log::Error(line.place() + ": " + error + word);
    // The first entry of a list doubles as the fallback, so its order matters: an unknown metric
    // becomes None and an unknown offer type Regular.
    return words.front().second;
}

SegmentationMetric ReadMetric(CSVReaderStreamingAssets& line) {
    using enum SegmentationMetric;
    static const Words<SegmentationMetric> words{
        {"", None},
        {"min trophies reached", MinTrophies},
        {"max trophies reached", MaxTrophies},
        {"min player level", MinLevel},
        {"max player level", MaxLevel},
        {"min zone unlocked", MinZone},
        {"max zone unlocked", MaxZone},
    };
    return ReadWord(line, words, "Could not find Segmentation metric of type: ");
}

OfferType ReadType(CSVReaderStreamingAssets& line) {
    using enum OfferType;
    static const Words<OfferType> words{{"regular", Regular},
                                        {"flash", Flash},
                                        {"daily", Daily},
                                        {"freebie", Freebie},
                                        {"free box", FreeBox}};
    return ReadWord(line, words, "Could not find a offerType for string: ");
}

OfferSpecialBehaviour ReadBehaviour(CSVReaderStreamingAssets& line) {
    using enum OfferSpecialBehaviour;
    static const Words<OfferSpecialBehaviour> words{
        {"", None}, {"neither", None}, {"store front", StoreFront}, {"pop-up", Popup}, {"both", Both}};
    return ReadWord(line, words, "Could not find a specialBehaviour for string: ");
}

Price ReadPrice(CSVReaderStreamingAssets& line) {
    // The words map to members of Price, so a new currency needs only another entry. A blank cell
    // gives a null pointer, which leaves the price as it was made.
    static const Words<int Price::*> words{{"", nullptr}, {"soft", &Price::soft}, {"hard", &Price::hard}};
    int Price::*const currency = ReadWord(line.At("Paid in"), words, "Could no find price of type ");
    const float amount = line.At("Price").GetNextFloat(0);
    Price price;
    // The fraction is cut off, not rounded: "soft" with 250.9 costs 250 soft.
    if (currency) price.*currency = static_cast<int>(amount);
    return price;
}

// A week, from 1 to 12, or "all".
std::string ReadWeek(CSVReaderStreamingAssets& line) {
    const std::string week = ToLower(line.GetNextString());
    // A blank week passes, since ReadOffer uses it to skip a row and a second week is optional.
    if (!week.empty() && week != "all" && (StringExt::ToInt(week) < 1 || StringExt::ToInt(week) > weeksTotal))
        throw Engine::FormatError("The cycle has no week " + week);
    return week;
}

std::string ReadDay(CSVReaderStreamingAssets& line) {
    const std::string name = ToLower(line.GetNextString());
    // Unlike a week, the day may not be blank: an empty cell throws too.
    if (name != "all" && std::ranges::find(dayNames, name) == dayNames.end())
        throw Engine::FormatError("Cannot find day: " + name);
    return name;
}

int ReadLimit(CSVReaderStreamingAssets& line) {
    const std::string limit = line.GetNextString("-");
    // A dash or a cell without text becomes 0.
    return limit == "-" ? 0 : StringExt::ToInt(limit);
}

void ReadOffer(CSVReaderStreamingAssets& line, std::vector<StoreOffer>& offers) {
    StoreOffer offer{};
    offer.week1 = ReadWeek(line.At("Week 1"));
    // A row without a first week is no offer. Leaving here keeps its other cells from being read,
    // where a blank day would throw.
    if (offer.week1.empty()) return;
    offer.week2 = ReadWeek(line.At("Week 2"));
    offer.day = ReadDay(line.At("Day"));
    offer.timeOfDay = line.At("Time").GetNextTimeSpan();
    offer.nameLocKey = line.At("Text").GetNextLocalizationKey();
    offer.offerType = ReadType(line.At("Type"));
    offer.firstSegmentationMetric = ReadMetric(line.At("If"));
    offer.firstSegmentationAmount = line.At("If amount").GetNextInt(0);
    offer.secondSegmentationMetric = ReadMetric(line.At("And if"));
    offer.secondSegmentationAmount = line.At("And if amount").GetNextInt(0);
    offer.price = ReadPrice(line);
    offer.rewardKey = line.At("Reward").GetNextString();
    offer.duration = line.At("Duration").GetNextTimeSpan();
    offer.purchaseLimit = ReadLimit(line.At("Limit"));
    offer.section = line.At("Section").GetNextString();
    offer.sectionPriority = line.At("Priority").GetNextInt(0);
    offer.offerSpace = line.At("Space").GetNextInt(0);
    offer.specialBehaviour = ReadBehaviour(line.At("Shown"));
    offer.repeatable = line.At("Repeats").GetNextBool();
    offer.percentageOff = line.At("% off").GetNextInt(0);
    offer.backgroundOverride = line.At("Background").GetNextString();
    offer.backgroundOverlay = line.At("Overlay").GetNextString();
    offer.backgroundTopCorner = line.At("Top corner").GetNextString();
    offer.backgroundBottomCorner = line.At("Bottom corner").GetNextString();
    offer.typeIconOverride = line.At("Icon").GetNextString();
    offer.extraTextKey = line.At("Extra text").GetNextLocalizationKey();
    offer.mainMenuBackgroundOverride = line.At("Menu background").GetNextString();
    offer.mainMenuBackgroundOverlay = line.At("Menu overlay").GetNextString();
    offer.abTestKey = line.At("Test").GetNextString();
    offer.abTestValue = line.At("Value").GetNextInt(0);
    offers.push_back(std::move(offer));
}

// --- The cycle

// How far a moment lies behind an earlier one that comes back with every cycle.
TimeSpan SinceLast(TimeSpan time, TimeSpan start) {
    // The remainder takes the sign of the dividend, so a start later in the cycle needs a whole
    // cycle added. In a cycle of 84 days, day 10 seen from a start on day 80 gives -70, and so 14
    // days ago.
    const int64_t ticks = (time - start).ticks % cycle.ticks;
    return {ticks < 0 ? ticks + cycle.ticks : ticks};
}

TimeSpan SinceEpoch(const DateTime& date) {
    // Day 0 has to be a Monday, because GetOfferTimeSpans counts weekdays from Monday as 0.
    // Another date would shift the weeks of all offers.
    return date - DateTime::FromDate(2019, 9, 2);  // a Monday
}

// --- The player's offers

// Offers can be tried out on a part of the players.
bool IsTestOpen(const StoreOffer& offer) {
    if (offer.abTestKey.empty()) return true;
    if (const auto* property = GameABTests::store.GetProperty(offer.abTestKey))
        return property->Get() == offer.abTestValue;
    Engine::Log::Error("Trying to do an AB test with a key that does not exist in the GameABTests. Key: " +
                       offer.abTestKey);
    // A misspelt key hides the offer from everybody rather than showing it to all.
    return false;
}

// None when the player may not take the offer now.
std::optional<StoreOffer> FindOpen(const StoreOffer& offer) {
    // The caller's offer only serves to find the saved one, whose lock and cooldown decide. The
    // result is a copy, so it outlives changes to the saved list while the offer is being taken.
    const StoreOffer* found = FindCurrentOffer(offer);
    if (!found || !Utils::TimeUtil::hasServerTime()) return std::nullopt;
    return GetOfferState(*found, Clocks::Now()) == OfferState::Open ? std::optional(*found) : std::nullopt;
}

void ReportGift(const StoreOffer& offer, const LootBoxManager::LootBox& bag) {
    Analytics::FreeLootBox(offer.rewardKey, Engine::NameOf(bag.rarityEnum), bag.tier);
}

// Makes the changes that the player is offered. False when another device of his has taken it before.
bool Take(const StoreOffer& offer, const std::function<void()>& change) {
    // A limited offer runs its change under the name of this very taking, which lets the wallet
    // refuse a second one. Others have no such name and always go through.
    if (offer.isLimited()) return Engine::Service<Wallet>().Once(offer.nextTaking(), change);
    change();
    return true;
}

// What the player got may have changed the offers that there are.
void Claim(const StoreOffer& taken) {
    // The offer is looked up afresh because a reward can raise the player's level, which runs
    // UpdateStoreOffers and may move or remove entries. If it has gone, there is nothing left to
    // count or lock.
    if (auto* offer = const_cast<StoreOffer*>(FindCurrentOffer(taken))) {
        ++offer->purchaseAmount;
        // Free offers are locked until their cooldown ends, daily ones until their next window. A
        // regular paid offer stays open, and only isAvailable can then close it.
        offer->isLocked = offer->isFree() || offer->offerType == OfferType::Daily;
        if (offer->isFree()) offer->cooldownEndTime = Utils::TimeUtil::serverTime() + offer->duration;
    }
    Engine::Service<Wallet>().Save();
    record().Save();
    Engine::Service<Wallet>().Synchronize();
}

bool IsFor(const StoreOffer& offer, const Customer& customer) {
    // Whoever is free from ads has no use for the section that sells this.
    if (AdsManager::isFreeFromAds() && ToLower(offer.section) == "ads") return false;
    return offer.IsWithinSegmentationMetrics(customer) && IsTestOpen(offer);
}

}  // namespace

Engine::Promise<> LoadStoreOffers(Engine::Component& listener) {
    std::vector<StoreOffer> all;
    // Rows are gathered in a local list and handed to the state after the whole table has been
    // read, so a failed load leaves the earlier offers in place.
    std::vector<DesignTable> tables{
        {"Store Layout.csv", 38, 1, [&](CSVReaderStreamingAssets& line) { ReadOffer(line, all); }}};
    co_await DesignTable::Read(listener, std::move(tables));
    // Loading may happen again, but a second handler would update the offers twice for each new
    // level.
    static Engine::Once isFirstTime;
    if (isFirstTime())
        PlayerProgression::onProgress().Add([](const PlayerProgression::ProgressionResult& result) {
            if (result.didLevelUp()) UpdateStoreOffers();
        });
    state->offers = std::move(all);
}

const std::vector<StoreOffer>& allStoreOffers() {
    return state->offers;
}

int GetWeekCalculation(const DateTime& date) {
    // 16 September 2019 lies 14 days after the epoch, which makes it week 3. After the last week
    // the remainder starts again at 0, and the count at 1.
    return static_cast<int>(SinceLast(SinceEpoch(date), {}).ticks / (7 * day.ticks)) + 1;
}

std::vector<OfferTimeSpan> GetOfferTimeSpans(const StoreOffer& offer) {
    std::vector<int> weeks, days;
    // One "all" is enough, whatever the other cell says.
    if (offer.week1 == "all" || offer.week2 == "all") {
        weeks.resize(weeksTotal);
        std::iota(weeks.begin(), weeks.end(), 1);
    } else {
        for (const std::string& week : {offer.week1, offer.week2})
            if (!week.empty()) weeks.push_back(StringExt::ToInt(week));
    }
    for (int i = 0; i < 7; ++i)
        if (offer.day == "all" || offer.day == dayNames[static_cast<size_t>(i)]) days.push_back(i);

    // An offer without an hour of its own changes when the daily goals do.
    const TimeSpan time =
        offer.hasTimeOfDay() ? offer.timeOfDay : GameABTests::dailyGoals.resetTimeOfDay.Get();
    // The duration of a free offer is its cooldown, as Claim uses it, so its window lasts a day
    // like that of an offer without a duration.
    const TimeSpan length = offer.hasDuration() && !offer.isFree() ? offer.duration : day;
    std::vector<OfferTimeSpan> spans;
    for (const int week : weeks)
        for (const int weekday : days)
            spans.push_back({TimeSpan::Days((week - 1) * 7 + weekday) + time, length});
    return spans;
}

std::optional<TimeSpan> GetTimeLeft(const StoreOffer& offer, const Clocks& clocks) {
    const TimeSpan now = SinceEpoch(offer.ClockOf(clocks));
    for (const auto& [start, length] : GetOfferTimeSpans(offer))
        if (const TimeSpan since = SinceLast(now, start); since <= length) return length - since;
    return std::nullopt;
}

std::vector<StoreOffer> GetAllSegmentedOffers(const Customer& customer, const Clocks& clocks) {
    std::vector<StoreOffer> offers;
    for (const StoreOffer& offer : allStoreOffers()) {
        if (!IsFor(offer, customer)) continue;
        const auto left = GetTimeLeft(offer, clocks);
        if (!left) continue;
        offers.push_back(offer);
        // The end is set on the clock that the offer goes by, so it must be compared with ClockOf
        // and not simply with the server's time.
        offers.back().endTime = offer.ClockOf(clocks) + *left;
    }
    // What is tried out on a part of the players stands behind the rest.
    std::ranges::stable_partition(offers, &std::string::empty, &StoreOffer::abTestKey);
    return offers;
}

void UpdateStoreOffers() {
    if (Utils::TimeUtil::hasServerTime()) UpdateStoreOffers(Customer::Current(), Clocks::Now());
}

void UpdateStoreOffers(const Customer& customer, const Clocks& clocks) {
    // An empty table would match none of the saved offers and wipe them all, with their counts and
    // cooldowns.
    if (!record().isLoaded() || allStoreOffers().empty()) return;
    // These are references into the saved record, so the changes below go straight into it.
    auto& [current, seen] = record().data;
    const auto segmented = GetAllSegmentedOffers(customer, clocks);
    // Saved offers are kept rather than replaced by the new ones, as they hold what the player has
    // taken. Only the end time is brought up to date.
    std::erase_if(current, [&](StoreOffer& offer) {
        const bool isOver =
            !offer.repeatable && offer.endTime != DateTime() && offer.endTime <= offer.ClockOf(clocks);
        const auto shown = std::ranges::find(segmented, offer);
        if (isOver || shown == segmented.end()) return true;
        // A later end means that a new window has begun, so a daily offer bought yesterday can be
        // bought again. This has to come before the next line, which makes both ends equal.
        if (offer.offerType == OfferType::Daily && offer.endTime < shown->endTime) offer.isLocked = false;
        offer.endTime = shown->endTime;
        return false;
    });

    // The clock may have been ahead when one was taken.
    bool hasChanged = false;
    for (StoreOffer& offer : current) {
        // No cooldown can rightly last longer than a full one from now. With 4 hours at 12:00, an
        // end at 20:00 is brought back to 16:00.
        const DateTime latest = clocks.server + offer.duration;
        if (!offer.isFree() || offer.cooldownEndTime <= latest) continue;
        offer.cooldownEndTime = latest;
        hasChanged = true;
    }
    for (const StoreOffer& offer : segmented) {
        const int hash = offer.GetHashCode();
        // An offer that does not repeat leaves its hash behind for good, so it is not added again
        // after it has run out or the player has stopped matching it.
        const bool wasSeen = !offer.repeatable && std::ranges::find(seen, hash) != seen.end();
        if (wasSeen || std::ranges::find(current, offer) != current.end() || !offer.isAvailable()) continue;
        if (!offer.repeatable) seen.push_back(hash);
        current.push_back(offer);
        hasChanged = true;
        // Only offers that have just been added queue up, so one that is already on show does not
        // pop up at every update.
        if (offer.specialBehaviour == OfferSpecialBehaviour::Popup ||
            offer.specialBehaviour == OfferSpecialBehaviour::Both)
            state->showInPopupOffers.push_back(offer);
    }
    if (hasChanged) record().Save();
}

void ClearDeprecatedItems() {
    if (allStoreOffers().empty() || !record().isLoaded()) return;
    // Equality with a row of the table decides, so an offer that has been taken out of the table
    // goes from the record too. The test for an empty table above keeps one that is not loaded
    // from clearing everything.
    const size_t count = std::erase_if(record().data.currentStoreOffers, [](const StoreOffer& offer) {
        return std::ranges::find(allStoreOffers(), offer) == allStoreOffers().end();
    });
    if (count > 0) record().Save();
}

std::vector<StoreOffer> TakePopupOffers() {
    // The queue is emptied as it is read, so a pop-up is handed out once, even if the filter below
    // then drops it.
    std::vector<StoreOffer> offers = std::exchange(state->showInPopupOffers, {});
    // Another account that he has signed in to meanwhile has offers of its own.
    std::erase_if(offers, [](const StoreOffer& offer) {
        return !FindCurrentOffer(offer) || !GetTimeLeft(offer, Clocks::Now());
    });
    return offers;
}

bool hasPopupOffers() {
    return !state->showInPopupOffers.empty();
}

// --- Taking offers

OfferState GetOfferState(const StoreOffer& offer, const Clocks& clocks) {
    // This stands before the lock, so a free offer that is no longer available shows as bought and
    // not as waiting.
    if (!offer.isAvailable()) return OfferState::Bought;  // or won elsewhere while it was on show
    if (!offer.isLocked) return OfferState::Open;
    if (!offer.isFree()) return OfferState::Bought;
    // The lock of a free offer is not taken off when its cooldown ends; the time alone opens it
    // again.
    return offer.cooldownEndTime > clocks.server ? OfferState::Locked : OfferState::Open;
}

// The pointer leads into the saved list, so it must not be kept across anything that may update
// the offers.
const StoreOffer* FindCurrentOffer(const StoreOffer& offer) {
    const auto& offers = record().data.currentStoreOffers;
    const auto found = std::ranges::find(offers, offer);
    return found == offers.end() ? nullptr : &*found;
}

std::optional<Purchase> TakeOffer(const StoreOffer& offer) {
    const auto taken = FindOpen(offer);
    if (!taken) return std::nullopt;
    std::optional<Reward> reward;
    std::optional<LootBoxManager::LootBox> bag;
    if (taken->offerType == OfferType::Freebie) {
        bag = LootBoxManager::ReceiveNewSpecificLootBox(taken->rewardKey);
        if (bag) reward = bag->GetReward();
    } else {
        reward = CSVRewardManager::GetReward(taken->rewardKey);
    }
    Wallet& wallet = Engine::Service<Wallet>();
    // A reward that cannot be made or paid for ends it here, before Claim counts or locks
    // anything.
    if (!reward || !wallet.CanAfford(taken->price)) return std::nullopt;
    const std::string source =
        bag ? "store_offer_freebe_loot_box_" + bag->internalNameKey : "store_offer_" + taken->rewardKey;
    Purchase purchase{*reward, {}};
    // Price and reward change hands in one step inside Take, so a refused taking costs nothing.
    const bool isFirst =
        Take(*taken, [&] { purchase.result = wallet.BuyReward(*reward, taken->price, source); });
    // The offer is claimed even when another device was first. Otherwise it would stay open here
    // although the player has already had it.
    Claim(*taken);
    if (!isFirst) return std::nullopt;
    if (bag) {
        purchase.result.boxRarity = bag->rarityEnum;
        ReportGift(*taken, *bag);
    }
    return purchase;
}

std::optional<LootBoxManager::LootBox> TakeFreeBox(const StoreOffer& offer) {
    const auto taken = FindOpen(offer);
    if (!taken) return std::nullopt;
    // Where two devices take it apart, it is the same bag.
    const std::string id = taken->nextTaking();
    // The draw depends on the id, so the id must be read before Claim raises the count.
    auto bag = Draw::AlwaysFor(id, LootBoxManager::GetRandomFreeLootBox);
    if (!bag) return std::nullopt;
    bag->id = id;
    // There is nothing to pay, so the change is empty and Take only tells whether this taking is
    // the first. The bag is handed over and counted after that.
    const bool isFirst = Take(*taken, [] {});
    if (isFirst) {
        ReportGift(*taken, *bag);
        LootBoxManager::ReceiveTemporaryLootBox(*bag);
        auto& stats = UserDataManager::Get<Stats>();
        ++stats.data.storeLootBoxesRecieved;
        stats.Save();
    }
    Claim(*taken);
    return isFirst ? bag : std::nullopt;
}

// --- Things

ItemType GetItemType(std::string_view itemKey) {
    // Keys may come straight from a table cell, with spaces and capitals, so both are removed
    // before the search.
    return Item::Find(StringExt::ToLower(StringExt::Trim(itemKey))).type;
}

std::string GetItemNameLocalized(std::string_view itemKey) {
    const std::string name = Item::Find(itemKey).name();
    // A thing without a name shows its key, so the label is not blank.
    return name.empty() ? std::string(itemKey) : name;
}

std::string GetItemNameAndPrefixLocalized(std::string_view itemKey) {
    const std::string kind = Item::Find(itemKey).kind();
    // The kind goes on a line of its own above the name; without one there is no empty line.
    return (kind.empty() ? "" : kind + '\n') + GetItemNameLocalized(itemKey);
}

std::vector<StatComparison> CompareParts(const BikePart& first, const BikePart& second) {
    // Different types are only logged, and the comparison goes on.
    if (first.type != second.type)
        Engine::Log::Warning("You should not compare parts of different types. " +
                             Engine::NameOf(first.type) + " / " + Engine::NameOf(second.type));
    std::vector<StatComparison> stats;
    for (const auto& [type, stat] : {std::pair(BikePartStat::Speed, &BikePart::speed),
                                     {BikePartStat::Acceleration, &BikePart::acceleration},
                                     {BikePartStat::Traction, &BikePart::traction},
                                     {BikePartStat::Weight, &BikePart::weight},
                                     {BikePartStat::Handling, &BikePart::handling}})
        if (first.*stat != 0 || second.*stat != 0)
            stats.push_back({type, first.*stat, first.*stat - second.*stat});
    return stats;
}

}  // namespace StoreManager
