/*
 * Reads the kinds of gear bags and their chances, draws new bags from them, and takes the player's
 * bags from receipt to opening. ReceiveNewVersusLootBox, ReceiveNewSpecificLootBox and
 * GetRandomFreeLootBox only choose a bag and return a copy; ReceiveTemporaryLootBox puts one into
 * the player's record, and AssignTemporaryLootBox starts its time. Opening, dismantling and
 * discarding go through End, which lets each bag count once over all the player's devices. Arrange
 * may move bags between the places, so a reference to a place can hold another bag afterwards.
 */
#include "game/economy/LootBoxManager.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/CSVLootboxReader.h"
#include "game/economy/DesignTable.h"
#include "game/economy/Draw.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/RandomExt.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/Analytics.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>

using Engine::Format;
using Engine::NameOf;
using Engine::TimeSpan;
using Utils::TimeUtil::hasServerTime;
using Utils::TimeUtil::serverTime;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::Stats;
using ZarvoNet::Qrux::UserData::Versus;

namespace LootBoxManager {
namespace {

// A bag that can be won and its chance in percent.
using Drop = std::pair<const LootBox*, double>;

// The drops point to the bags in `lootBoxes`, so both belong to the same load and are replaced
// together.
struct Tables {
    Engine::OrderedMap<std::string, LootBox> lootBoxes;
    std::vector<std::string> onboardingBoxKeys;
    std::map<int, std::vector<Drop>> versusLadder;  ///< by tier
};
Engine::PerRun<Tables> loaded;

// --- Tables

void ReadBox(CSVReaderStreamingAssets& line, Tables& all) {
    LootBox box{.tier = line.At("Tier").GetNextInt(0)};
    box.rarityEnum = GetBoxRarityEnum(line.At("Rarity").GetNextString());
    box.internalNameKey = line.At("Key").GetNextString();
    if (all.lootBoxes.contains(box.internalNameKey))
        throw Engine::FormatError("There are two of \"" + box.internalNameKey + '"');
    box.nameLocalizeKey = line.At("Text").GetNextLocalizationKey();
    box.asset3d = line.At("Model").GetNextString();
    box.icon = line.At("Icon").GetNextString();
    box.rewardKey = line.At("Contents").GetNextString();
    box.openDuration = line.At("Opens in").GetNextTimeSpan();
    box.dismantleEffect = line.At("Saves another").GetNextTimeSpan();
    box.instantOpenCost = line.At("Hard cost").GetNextInt(0);
    all.lootBoxes[box.internalNameKey] = box;
}

// A line without a tier belongs to that of the line above.
void ReadDrop(CSVReaderStreamingAssets& line, Tables& all, std::vector<Drop>*& drops) {
    if (const int tier = line.At("Tier").GetNextInt(0); tier != 0) {
        // The lines of a tier have to stand together: 1, blank, 2, blank is fine, but coming back
        // to 1 raises an error.
        if (all.versusLadder.contains(tier)) throw Engine::FormatError("This tier is there twice");
        drops = &all.versusLadder[tier];
    }
    const std::string key = line.At("Bag").GetNextString();
    const auto box = all.lootBoxes.find(key);
    if (box == all.lootBoxes.end()) throw Engine::FormatError("Cannot find lootBox: " + key);
    if (drops) drops->emplace_back(&box->second, line.At("Chance").GetNextPercentageDouble(0));
}

// --- The player's bags

auto& record() {
    return UserDataManager::Get<LootBoxInfo>();
}

// Ends a bag, with what that brings. False when another device has ended it before.
bool End(std::optional<LootBox>& place, const std::function<void()>& change) {
    Wallet& wallet = Engine::Service<Wallet>();
    // Once runs the change while the bag is still in its place, as the callbacks read it; only
    // then is the place cleared. It is cleared even when another device was first, and then the
    // change does not run.
    const bool isFirst = wallet.Once(LootBoxInfo::EndOf(*place), change);
    place.reset();
    record().data.Arrange();
    wallet.Save();
    record().Save();
    wallet.Synchronize();
    return isFirst;
}

// A bag that began to open while the clock was ahead takes no longer than others.
void ShortenWait(std::optional<LootBox>& box) {
    // A bag of 3 hours whose end lies 5 hours ahead is set to end 3 hours from now; one with 2
    // hours left stays as it is.
    if (!box || !hasServerTime() || box->endTime <= serverTime() + box->openDuration) return;
    box->endTime = serverTime() + box->openDuration;
    record().Save();
}

void Discard(std::optional<LootBox>& box) {
    if (!box) return;
    Analytics::LootBoxDiscard(NameOf(box->rarityEnum));
    End(box, [] {});
}

void ReportOpening(const LootBox& box, int cost) {
    const double duration = box.openDuration.totalSeconds();
    const double left =
        box.isAssigned() ? std::max((box.endTime - serverTime()).totalSeconds(), 0.0) : duration;
    Analytics::LootBoxOpen(cost, std::llrint(left), std::llrint(duration - left), NameOf(box.rarityEnum));
}

std::optional<RewardResult> Open(std::optional<LootBox>& place) {
    if (!place || !hasServerTime()) return std::nullopt;
    const std::string wanted = place->id;
    UpdateBoxes();
    if (!place || place->id != wanted) return std::nullopt;  // it is gone, and another one may have moved up
    // Reward and price are settled before the bag is ended, so one with unknown contents, or one
    // too dear, stays where it is.
    const auto reward = place->GetReward();
    const Price price{0, GetInstantOpenLootBoxCost(*place)};
    Wallet& wallet = Engine::Service<Wallet>();
    if (!reward || !wallet.CanAfford(price)) return std::nullopt;

    ReportOpening(*place, price.hard);
    RewardResult result;
    End(place, [&] {
        // Payment and reward lie in the same named deed, so a bag opened on two devices is paid
        // for and paid out once.
        result = wallet.BuyReward(*reward, price, "loot_box_reward_" + place->internalNameKey);
        result.boxRarity = place->rarityEnum;
    });
    onPartBoxOpened()();
    return result;
}

}  // namespace

BoxRarity GetBoxRarityEnum(std::string_view text) {
    if (text.empty()) Engine::Log::Warning("GetRarityEnum is null or empty");
    // Text that names no rarity counts as Common; only empty text leaves a warning in the log.
    return StringExt::ToEnum<BoxRarity>(text).value_or(BoxRarity::Common);
}

Engine::Promise<> Load(Engine::Component& listener) {
    co_await CSVLootboxReader::Load(listener);
    Tables all;
    std::vector<DesignTable> tables;
    // This table has to come first, as ReadDrop looks up the bags that it defines.
    tables.push_back(
        {"Box Configuration.csv", 14, 1, [&](CSVReaderStreamingAssets& line) { ReadBox(line, all); }});
    tables.push_back({"Box Onboarding Boxes.csv", 2, 1, [&](CSVReaderStreamingAssets& line) {
                          all.onboardingBoxKeys.push_back(line.At("Bag").GetNextString());
                      }});
    // The lambda is mutable because `drops` has to last from line to line: it remembers the tier
    // that lines without one belong to.
    tables.push_back({"Box Ladder Drops.csv", 6, 1,
                      [&, drops = static_cast<std::vector<Drop>*>(nullptr)](
                          CSVReaderStreamingAssets& line) mutable { ReadDrop(line, all, drops); }});
    co_await DesignTable::Read(listener, std::move(tables));
    *loaded = std::move(all);
}

// These faults do not stop the loading, as there is a way round each: when chances add up to 90, a
// draw of 95 hits no bag and the tier's first one is given, and an unknown onboarding key falls
// back to the ladder.
std::vector<std::string> ErrorCheck() {
    std::vector<std::string> faults;
    for (const auto& [tier, drops] : loaded->versusLadder) {
        double sum = 0;
        for (const auto& [box, chance] : drops) sum += chance;
        if (sum != 100)
            faults.push_back(
                Format("Box Ladder Drops.csv, tier {0}: LootboxCollections boxes dropchance is not 100% it "
                       "is: {1}%",
                       tier, sum));
    }
    for (const std::string& key : loaded->onboardingBoxKeys)
        if (!allLootBoxes().contains(key))
            faults.push_back("Box Onboarding Boxes.csv: Onboarding box key :" + key + ", could not be found");
    return faults;
}

const Engine::OrderedMap<std::string, LootBox>& allLootBoxes() {
    return loaded->lootBoxes;
}

// --- Giving bags

int GetLootboxTier() {
    return std::max(UserDataManager::Get<Versus>().data.tier,
                    UserDataManager::Get<Career>().data.lastUnlockedZone());
}

std::optional<LootBox> ReceiveNewVersusLootBox(int tier) {
    const auto report = [](const LootBox& box) {
        Analytics::ReceiveLootBox(NameOf(box.rarityEnum), box.tier,
                                  UserDataManager::Get<Versus>().data.trophies);
        return box;
    };
    const int ladderTier = std::min(tier, maxTier);
    const auto drops = loaded->versusLadder.find(ladderTier);
    if (drops == loaded->versusLadder.end()) {
        Engine::Log::Error(Format("Cannot find a versus part box at tier {0}", ladderTier));
        return std::nullopt;
    }
    // Those of the store count among all that he has received, too.
    const Stats& stats = UserDataManager::Get<Stats>().data;
    // With 5 bags received, 2 of them from the store, 3 were won, and the next is the fourth
    // onboarding bag. The lower bound of 0 keeps a negative number from becoming a huge index. The
    // count grows in ReceiveTemporaryLootBox, not here.
    const auto won =
        static_cast<size_t>(std::max(stats.versusLootBoxesRecieved - stats.storeLootBoxesRecieved, 0));
    if (won < loaded->onboardingBoxKeys.size())
        if (const auto box = ReceiveNewSpecificLootBox(loaded->onboardingBoxKeys[won])) return report(*box);
    const Drop* drop = Draw::Weighted(drops->second, &Drop::second);
    // A tier's list is never empty: ReadDrop creates it only for a line that then adds a bag or
    // raises an error, so there is a first one.
    return report(*(drop ? *drop : drops->second.front()).first);
}

std::optional<LootBox> ReceiveNewSpecificLootBox(std::string_view key) {
    const auto box = allLootBoxes().find(key);
    // The copy has no id yet, so its contents are not fixed before ReceiveTemporaryLootBox gives
    // it one.
    if (box != allLootBoxes().end()) return box->second;
    Engine::Log::Error("Cannot find lootBox with key '" + std::string(key) + "'");
    return std::nullopt;
}

std::optional<LootBox> GetRandomFreeLootBox() {
    const auto* rate = CSVLootboxReader::GetRandomFreeBoxDropRateInfo();
    if (!rate || allLootBoxes().empty()) {
        Engine::Log::Error("There are no gear bags to give away");
        return std::nullopt;
    }
    const int tier =
        CSVLootboxReader::GetChosenTier(rate->typeOfTier, minFreeTier, maxTier, GetLootboxTier());
    // Those of this tier and rarity; where there is none, the ones that come closest.
    const auto distance = [&](const LootBox& box) {
        // Pairs compare their first part first, so tier outweighs rarity: with tier 3 wanted, a
        // tier 3 bag two rarities off (0, 2) beats a tier 2 bag of the right rarity (1, 0).
        return std::pair(std::abs(box.tier - tier),
                         std::abs(static_cast<int>(box.rarityEnum) - static_cast<int>(rate->rarity)));
    };
    std::vector<const LootBox*> candidates;
    // The candidates are all equally far off; a closer bag clears the list and starts it anew. As
    // there is at least one bag, the list is not empty at the end.
    for (const auto& [key, box] : allLootBoxes()) {
        if (!candidates.empty() && distance(box) < distance(*candidates.front())) candidates.clear();
        if (candidates.empty() || distance(box) == distance(*candidates.front())) candidates.push_back(&box);
    }
    return *RandomExt::Element(candidates);
}

// --- The player's bags

void ReceiveTemporaryLootBox(const LootBox& box) {
    LootBoxInfo& info = record().data;
    LootBox received = box;
    received.receiveTime = serverTime();
    // An id that the bag brings along is kept, as it shows below whether the same bag has arrived
    // before.
    if (received.id.empty()) received.id = RandomExt::UUID();
    const auto isSame = [&](const auto& other) { return other && other->id == received.id; };
    if (isSame(info.currentLootBox) || isSame(info.temporaryLootBox) ||
        std::ranges::find(info.furtherLootBoxes, received.id, &LootBox::id) != info.furtherLootBoxes.end())
        return;
    info.furtherLootBoxes.push_back(received);
    info.Arrange();
    record().Save();
    auto& stats = UserDataManager::Get<Stats>();
    // Reached only by bags that are new, so one that arrives twice does not use up an onboarding
    // bag.
    ++stats.data.versusLootBoxesRecieved;
    stats.Save();
}

void AssignTemporaryLootBox() {
    auto& waiting = record().data.temporaryLootBox;
    if (!waiting || !hasServerTime()) return;
    waiting->endTime = serverTime() + waiting->openDuration;
    // The place is emptied before Arrange runs, and the bag, now with its end set, goes through
    // the list like a new one.
    record().data.furtherLootBoxes.push_back(*std::exchange(waiting, std::nullopt));
    record().data.Arrange();
    record().Save();
}

void DismantleTemporaryBox() {
    LootBoxInfo& info = record().data;
    if (!info.currentLootBox || !info.temporaryLootBox || info.GetDismantlesLeft() <= 0) return;
    Analytics::LootBoxDismantle(NameOf(info.temporaryLootBox->rarityEnum),
                                NameOf(info.currentLootBox->rarityEnum));
    // With an effect of 1 hour, a current bag with 5 hours left then has 4. Shortening the wait
    // and counting the dismantling belong to one deed, so they happen together or not at all.
    End(info.temporaryLootBox, [&] {
        info.currentLootBox->endTime -= info.temporaryLootBox->dismantleEffect;
        info.AddDismantle();
    });
}

void DiscardTemporaryLootBox() {
    Discard(record().data.temporaryLootBox);
}

void DiscardCurrentLootBox() {
    Discard(record().data.currentLootBox);
}

void UpdateBoxes() {
    LootBoxInfo& info = record().data;
    bool hasChanged = false;
    // The receive time has to be settled before the id, which may be made from it.
    for (auto* box : {&info.currentLootBox, &info.temporaryLootBox}) {
        if (!*box) continue;
        // A bag that came before the server's time was known waits from now on.
        if (hasServerTime() && Utils::TimeUtil::ToServerMillis((*box)->receiveTime) == 0) {
            (*box)->receiveTime = serverTime();
            hasChanged = true;
        }
        // One from before bags had ids is the same on all devices, too.
        if ((*box)->id.empty())
            (*box)->id = std::to_string(Utils::TimeUtil::ToServerMillis((*box)->receiveTime));
    }
    // `|=` calls Arrange whatever has changed before; `||` could skip it.
    hasChanged |= info.Arrange();
    if (hasChanged) record().Save();
    ShortenWait(info.currentLootBox);
}

TimeSpan GetCurrentBoxTimeLeft() {
    const auto& box = record().data.currentLootBox;
    return box ? box->timeLeft() : TimeSpan::maximum;
}

bool isCurrentBoxReadyToOpen() {
    return GetCurrentBoxTimeLeft() <= TimeSpan();
}

int GetInstantOpenLootBoxCost(const LootBox& box) {
    if (!box.isAssigned()) return box.instantOpenCost;
    if (box.isReady()) return 0;
    // For a bag of 3 hours that costs 40, 1 hour left gives 13.3, so 13; 1 minute left gives 0.2,
    // which the lower bound raises to 1. Without the server's time the share is cut to 1, the full
    // price.
    const double share = std::min(box.timeLeft().totalSeconds() / box.openDuration.totalSeconds(), 1.0);
    const float cost = static_cast<float>(share) * static_cast<float>(box.instantOpenCost);
    return std::max(static_cast<int>(std::nearbyint(cost)), 1);
}

std::optional<RewardResult> OpenCurrentBox() {
    return Open(record().data.currentLootBox);
}

std::optional<RewardResult> OpenTemporaryBox() {
    return Open(record().data.temporaryLootBox);
}

Engine::Event<>& onPartBoxOpened() {
    static Engine::PerRun<Engine::Event<>> event;
    return *event;
}

}  // namespace LootBoxManager
