/*
 * Answers the questions that concern one offer on its own: whether a customer may see it, whether
 * it still holds anything for him, and which line of the table it is. IdentityOf gathers the cells
 * that the table gives, and both operator== and GetHashCode read them from there, so equal offers
 * have equal hash codes. The four fields that change while the player uses an offer, endTime,
 * purchaseAmount, isLocked and cooldownEndTime, stay out of it. nextTaking adds those times and
 * that count to the hash code, and Join brings them together from two devices.
 */
#include "game/economy/StoreOffer.h"

#include "engine/data/Format.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/CSVLootboxReader.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <tuple>

using ZarvoNet::Qrux::Wallet;

namespace StoreManager {
namespace {

// What the table says of an offer, in the order in which it is hashed.
auto IdentityOf(const StoreOffer& offer) {
    // The set and the order of these cells decide the hash code, so adding, removing or moving one
    // gives the offers other codes than those already recorded. The tuple holds references, so it
    // must not outlive the offer.
    return std::tie(offer.nameLocKey, offer.offerType, offer.firstSegmentationMetric,
                    offer.firstSegmentationAmount, offer.secondSegmentationMetric,
                    offer.secondSegmentationAmount, offer.price, offer.rewardKey, offer.purchaseLimit,
                    offer.backgroundOverride, offer.mainMenuBackgroundOverride, offer.backgroundOverlay,
                    offer.mainMenuBackgroundOverlay, offer.extraTextKey, offer.backgroundTopCorner,
                    offer.backgroundBottomCorner, offer.typeIconOverride, offer.specialBehaviour,
                    offer.duration, offer.timeOfDay, offer.week1, offer.week2, offer.day, offer.repeatable,
                    offer.offerSpace, offer.section, offer.sectionPriority, offer.percentageOff,
                    offer.abTestKey, offer.abTestValue);
}

// Written out here because std::hash may differ between platforms, while this result is kept and
// shared.
uint32_t Hash(const std::string& text) {
    uint32_t hash = 2166136261;  // FNV-1a
    // Without the cast, a byte above 127 would be negative where char is signed, and would flip
    // the upper 24 bits as well.
    for (const char byte : text) hash = (hash ^ static_cast<uint8_t>(byte)) * 16777619;
    return hash;
}

uint32_t Hash(Engine::TimeSpan span) {
    // Folds both halves into one: ticks of 2^32 + 5 give 5 ^ 1 = 4.
    return static_cast<uint32_t>(span.ticks) ^ static_cast<uint32_t>(span.ticks >> 32);
}

uint32_t Hash(const Price& price) {
    // A price of 2 soft and 5 hard gives 67. Different prices can meet, as 1 soft and 31 hard both
    // give 31.
    return static_cast<uint32_t>(price.soft) * 31 + static_cast<uint32_t>(price.hard);
}

template <class Number>
requires(std::is_integral_v<Number> || std::is_enum_v<Number>) uint32_t Hash(Number number) {
    // Enumerators count by their number, so reordering an enum changes the hash codes of the
    // offers that use it.
    return static_cast<uint32_t>(number);
}

// Both kinds of bounds include the amount itself: MinTrophies 100 with MaxTrophies 199 admits 100
// and 199, but not 200. None, like an unknown metric, excludes nobody.
bool Holds(SegmentationMetric metric, int amount, const Customer& customer) {
    switch (metric) {
        case SegmentationMetric::MinTrophies:
            return customer.trophies >= amount;
        case SegmentationMetric::MaxTrophies:
            return customer.trophies <= amount;
        case SegmentationMetric::MinLevel:
            return customer.level >= amount;
        case SegmentationMetric::MaxLevel:
            return customer.level <= amount;
        case SegmentationMetric::MinZone:
            return customer.highestZone >= amount;
        case SegmentationMetric::MaxZone:
            return customer.highestZone <= amount;
        default:
            return true;
    }
}

}  // namespace

Customer Customer::Current() {
    using namespace ZarvoNet::Qrux::UserData;
    // The order must follow the fields of Customer, level, zone, trophies; they are plain numbers,
    // so a swap would still compile.
    return {UserDataManager::Get<PlayerProgression>().data.level,
            UserDataManager::Get<Career>().data.lastUnlockedZone(),
            UserDataManager::Get<Versus>().data.trophies};
}

Clocks Clocks::Now() {
    return {Utils::TimeUtil::serverTime(), Utils::TimeUtil::serverTimeLocal()};
}

std::string StoreOffer::nextTaking() const {
    // A free offer that was never taken has the default cooldownEndTime, so its first taking is
    // named after endTime and the later ones after the cooldown.
    const bool hasOpened = isFree() && cooldownEndTime != Engine::DateTime();
    // With a purchase limit of 3, the first taking ends in _0 and the second in _1. Without a
    // limit the last part stays 0.
    return Engine::Format("store_offer_{0:x8}_{1}_{2}", GetHashCode(),
                          Utils::TimeUtil::ToServerMillis(hasOpened ? cooldownEndTime : endTime),
                          hasPurchaseLimit() ? purchaseAmount : 0);
}

void StoreOffer::Join(const StoreOffer& other) {
    // The time that tells which round of the offer the lock and the count belong to.
    auto StoreOffer::*const since = isFree() ? &StoreOffer::cooldownEndTime : &StoreOffer::endTime;
    // A later time means that the other device is a round ahead, so its state replaces this one;
    // if it is behind, its state is ignored.
    if (other.*since > this->*since) {
        isLocked = other.isLocked;
        purchaseAmount = other.purchaseAmount;
    } else if (other.*since == this->*since) {
        isLocked |= other.isLocked;
        // The larger count, not the sum, since both may have counted the same taking: 1 and 2 give
        // 2.
        purchaseAmount = std::max(purchaseAmount, other.purchaseAmount);
    }
    // The times are raised only after the comparison above; earlier, a new round would look like
    // the same one and inherit the old count.
    cooldownEndTime = std::max(cooldownEndTime, other.cooldownEndTime);
    endTime = std::max(endTime, other.endTime);
}

bool StoreOffer::isAvailable() const {
    if (hasPurchaseLimit() && purchaseAmount >= purchaseLimit) return false;
    // A key that names no reward may name a gear bag, which counts only for free offers.
    if (!CSVRewardManager::GetCsvReward(rewardKey))
        return isFree() && CSVLootboxReader::GetLootbox(rewardKey);
    const auto items = CSVRewardManager::GetAllRewards(rewardKey)->itemRewards;
    const auto isOwned = [](const auto& item) { return Engine::Service<Wallet>().OwnsItem(item.first); };
    return purchaseLimit != 1 || !std::ranges::all_of(items, isOwned);
}

bool StoreOffer::IsWithinSegmentationMetrics(const Customer& customer) const {
    return Holds(firstSegmentationMetric, firstSegmentationAmount, customer) &&
           Holds(secondSegmentationMetric, secondSegmentationAmount, customer);
}

const Engine::DateTime& StoreOffer::ClockOf(const Clocks& clocks) const {
    // Returns a reference into the argument, so the Clocks must live as long as the result is
    // used.
    return hasTimeOfDay() || offerType == OfferType::Flash ? clocks.serverLocal : clocks.server;
}

std::string StoreOffer::GetStoreTitle() const {
    const auto reward = CSVRewardManager::GetReward(rewardKey);
    return reward ? reward->GetStoreTitle(rewardKey, nameLocKey) : Engine::Localisation::Text(nameLocKey);
}

bool StoreOffer::operator==(const StoreOffer& other) const {
    return IdentityOf(*this) == IdentityOf(other);
}

int StoreOffer::GetHashCode() const {
    uint32_t hash = 13;
    // The fold runs from left to right, and each step multiplies what came before by 7, so the
    // position of a cell counts. The first step gives 13 * 7 + Hash(nameLocKey). Overflow wraps,
    // as the sum is unsigned, and the final cast may yield a negative number.
    std::apply([&](const auto&... cells) { ((hash = hash * 7 + Hash(cells)), ...); }, IdentityOf(*this));
    return static_cast<int>(hash);
}

}  // namespace StoreManager
