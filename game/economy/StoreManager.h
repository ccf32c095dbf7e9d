#pragma once

#include "engine/core/Promise.h"
#include "game/economy/BikePart.h"
#include "game/economy/BikePartStat.h"
#include "game/economy/Item.h"
#include "game/economy/LootBox.h"
#include "game/economy/Reward.h"
#include "game/economy/RewardResult.h"
#include "game/economy/StoreOffer.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What the store offers to whom, and when. Its offers come round in a cycle of 12 weeks.
namespace StoreManager {

Engine::Promise<> LoadStoreOffers(Engine::Component& listener);
/// In the order of the table.
const std::vector<StoreOffer>& allStoreOffers();

// --- The cycle

inline constexpr int weeksTotal = 12;

/// A time within the cycle in which an offer is shown. It may reach into the next one.
struct OfferTimeSpan {
    Engine::TimeSpan start;  ///< since the cycle began
    Engine::TimeSpan length;
};

/// The week of the cycle, from 1.
int GetWeekCalculation(const Engine::DateTime& date);
std::vector<OfferTimeSpan> GetOfferTimeSpans(const StoreOffer& offer);
/// How much longer an offer is shown; none when it is not shown now.
std::optional<Engine::TimeSpan> GetTimeLeft(const StoreOffer& offer, const Clocks& clocks);

// --- The player's offers

/// All that he may see now, with the times when they end.
std::vector<StoreOffer> GetAllSegmentedOffers(const Customer& customer, const Clocks& clocks);
/// Brings the offers in the player's record up to date. Nothing happens before the server's time is known.
void UpdateStoreOffers();
void UpdateStoreOffers(const Customer& customer, const Clocks& clocks);
/// Removes the offers that another version of the table has left in the player's record.
void ClearDeprecatedItems();
/// New offers that want to be shown in a popup and are still there; each is given once.
std::vector<StoreOffer> TakePopupOffers();
bool hasPopupOffers();

// --- Taking offers

enum class OfferState {
    Open,
    Locked,  ///< opens again at its cooldownEndTime
    Bought
};
OfferState GetOfferState(const StoreOffer& offer, const Clocks& clocks);

/// The offer as it stands in the player's record, which an update can replace at any time: keep the result no
/// longer than this frame. None when he has it no more.
const StoreOffer* FindCurrentOffer(const StoreOffer& offer);

/// What an offer held, and what the player got out of it.
struct Purchase {
    Reward reward;
    RewardResult result;
};
/// Pays for an offer and gives the player what is in it. None when he cannot afford it or may not take it
/// now; then nothing has changed.
std::optional<Purchase> TakeOffer(const StoreOffer& offer);
/// The same for an offer of a gear bag, which becomes the player's new one.
std::optional<LootBoxManager::LootBox> TakeFreeBox(const StoreOffer& offer);

// --- Things

using ItemType = Item::Type;

/// What an id stands for, whatever its case and the blanks around it.
ItemType GetItemType(std::string_view itemKey);
std::string GetItemNameLocalized(std::string_view itemKey);
/// The same below a line that says what it is.
std::string GetItemNameAndPrefixLocalized(std::string_view itemKey);

/// What a stat of one part is, and how much more than that of another one.
struct StatComparison {
    BikePartStat type{};
    int current = 0;
    int difference = 0;
};
/// The stats that either part has.
std::vector<StatComparison> CompareParts(const BikePart& first, const BikePart& second);

}  // namespace StoreManager
