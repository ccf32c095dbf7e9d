#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Describe.h"
#include "game/economy/Price.h"

#include <cstdint>
#include <string>

namespace StoreManager {

enum class OfferType : int32_t { Regular, Flash, Daily, Freebie, FreeBox };
BOOST_DESCRIBE_ENUM(OfferType, Regular, Flash, Daily, Freebie, FreeBox)

/// Where an offer is shown besides the store.
enum class OfferSpecialBehaviour : int32_t { None, StoreFront, Popup, Both };
BOOST_DESCRIBE_ENUM(OfferSpecialBehaviour, None, StoreFront, Popup, Both)

/// What decides whether a player sees an offer.
enum class SegmentationMetric : int32_t {
    None,
    MinTrophies,
    MaxTrophies,
    MinLevel,
    MaxLevel,
    MinZone,
    MaxZone
};
BOOST_DESCRIBE_ENUM(SegmentationMetric, None, MinTrophies, MaxTrophies, MinLevel, MaxLevel, MinZone, MaxZone)

/// Whom the store serves.
struct Customer {
    int level = 1;
    int highestZone = 1;
    int trophies = 0;

    static Customer Current();
};

/// The store's clocks: offers with a time of day and flash offers go by the player's own, all others by UTC.
struct Clocks {
    Engine::DateTime server;
    Engine::DateTime serverLocal;

    static Clocks Now();
};

/// What the store sells or gives away for a while.
struct StoreOffer {
    std::string nameLocKey;
    OfferType offerType{};
    SegmentationMetric firstSegmentationMetric{};
    int firstSegmentationAmount = 0;
    SegmentationMetric secondSegmentationMetric{};
    int secondSegmentationAmount = 0;
    Price price;
    int offerSpace = 0;     ///< how wide it is shown: 1, 2 or 4
    std::string rewardKey;  ///< of a reward or of a gear bag
    Engine::DateTime endTime;
    int purchaseLimit = 0;  ///< 0 for none
    std::string backgroundOverride;
    std::string mainMenuBackgroundOverride;
    std::string backgroundOverlay;
    std::string mainMenuBackgroundOverlay;
    std::string backgroundTopCorner;
    std::string backgroundBottomCorner;
    std::string typeIconOverride;
    std::string extraTextKey;
    OfferSpecialBehaviour specialBehaviour{};
    int purchaseAmount = 0;      ///< how often the player took it
    Engine::TimeSpan duration;   ///< zero when not given, as the next one
    Engine::TimeSpan timeOfDay;  ///< when on its days it begins
    // When it is shown: up to two weeks of a cycle of 12 and a day of the week, each also "all".
    std::string week1;
    std::string week2;
    std::string day;
    std::string section;
    int sectionPriority = 0;
    bool isLocked = false;
    Engine::DateTime cooldownEndTime;  ///< when an offer that was taken opens again
    bool repeatable = false;
    int percentageOff = 0;
    std::string abTestKey;  ///< shown only where this parameter has the next value; empty for everybody
    int abTestValue = 0;

    bool hasTimeOfDay() const { return timeOfDay != Engine::TimeSpan(); }
    bool hasDuration() const { return duration != Engine::TimeSpan(); }
    bool hasPurchaseLimit() const { return purchaseLimit != 0; }
    /// Nobody pays for these, and they open again some time after they were taken.
    bool isFree() const { return offerType == OfferType::Freebie || offerType == OfferType::FreeBox; }

    /// Whether the player may take it only so often: until it opens again, or in the time that it is shown.
    bool isLimited() const { return isFree() || offerType == OfferType::Daily || hasPurchaseLimit(); }
    /// Names the next time that he takes it, alike on all of his devices.
    std::string nextTaking() const;
    /// Another device of the player has the same offer: what was taken there is taken.
    void Join(const StoreOffer& other);

    /// Whether there is anything that this player could get, and may still get, from it.
    bool isAvailable() const;
    bool IsWithinSegmentationMetrics(const Customer& customer) const;
    const Engine::DateTime& ClockOf(const Clocks& clocks) const;
    std::string GetStoreTitle() const;

    /// Whether both are the same line of the table, whatever has happened to them since.
    bool operator==(const StoreOffer& other) const;
    /// Stands for that line in the player's records, so it never changes.
    int GetHashCode() const;

    ENGINE_DESCRIBE(StoreOffer, (), nameLocKey, offerType, firstSegmentationMetric, firstSegmentationAmount,
                    secondSegmentationMetric, secondSegmentationAmount, price, offerSpace, rewardKey, endTime,
                    purchaseLimit, backgroundOverride, mainMenuBackgroundOverride, backgroundOverlay,
                    mainMenuBackgroundOverlay, backgroundTopCorner, backgroundBottomCorner, typeIconOverride,
                    extraTextKey, specialBehaviour, purchaseAmount, duration, timeOfDay, week1, week2, day,
                    section, sectionPriority, isLocked, cooldownEndTime, repeatable, percentageOff, abTestKey,
                    abTestValue)
};

}  // namespace StoreManager
