#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Promise.h"
#include "engine/data/OrderedMap.h"
#include "game/backend/api/PlayerData.h"
#include "game/economy/Price.h"
#include "game/economy/RewardResult.h"
#include "game/foundation/Path.h"

#include <functional>
#include <optional>
#include <vector>

struct Reward;

namespace ZarvoNet::Qrux {

/// All that the player owns: currencies, parts, colours, garments, zones, experience. It keeps no balances
/// but counters, and beside them the deeds: what happened on this device that the server has not counted yet.
/// The server counts the deeds of all devices, each of them once, so nothing is lost or doubled when several
/// devices were used apart.
///
/// Nobody checks balances here: ask CanAfford first. After a change, call Save and then Synchronize.
class Wallet {
public:
    using Currency = API::Qrux::SynchronizeWallet::Currency;
    using Deed = API::Qrux::SynchronizeWallet::Deed;

    /// The item that counts the experience of the player's life. His level follows from it.
    static constexpr const char* experienceItem = "experience";
    /// The preference that is set while the player has not seen in his garage what he got.
    static constexpr const char* unseenItemsKey = "hasUnseenGarageItems";

    /// Reads the wallet of who is signed in. Never rejected: without a file, or with one that cannot be read
    /// and is set aside, the wallet is empty.
    static Engine::Promise<> Load(Engine::Component& listener);
    /// Nothing is saved or sent before this holds.
    bool isLoaded() const { return hasLoaded; }
    Engine::Promise<> Save();

    /// Brings this wallet and the server's together; joins the synchronisation that is under way. Rejected
    /// when nobody is signed in or the server does not answer; then the changes wait for the next time.
    Engine::Promise<> Synchronize();
    /// The next synchronisation is with a server that has never heard of this wallet.
    void TellAllAgain();
    /// Whether a synchronisation is due that nobody asked for.
    bool isTimeToSynchronize() const;
    bool isSynchronizing() const { return synchronizing && synchronizing->isPending(); }

    int64_t softAmount() const { return soft.amount(); }
    int64_t hardAmount() const { return hard.amount(); }
    /// How many the player has of an item.
    int64_t NumItems(std::string_view id) const;
    bool OwnsItem(std::string_view id) const { return NumItems(id) > 0; }
    bool OwnsZone(int zone) const;
    static std::string ZoneItem(int zone) { return "Zone_" + std::to_string(zone); }

    /// Makes changes that the player can make only once: to open a certain gear bag, to be paid for a place
    /// on a track. Where another device of his has made them too, they count once. False when he is known to
    /// have made them before; then nothing happens. One such deed may be a part of another; then each counts
    /// once.
    bool Once(const std::string& name, const std::function<void()>& change);
    /// Whether he has on any device, as far as this one has heard, and among the latest ones.
    bool WasDone(std::string_view name) const;
    /// Whether the player had money before such changes had names. Those that he made until then have none.
    bool isOlderThanNames() const { return !WasDone(startGift); }

    // A source says where something came from, for the reports; nothing is reported without one.
    void EarnSoft(int64_t amount, const std::string& source = {});
    void EarnHard(int64_t amount, const std::string& source = {});
    void SpendSoft(int64_t amount) { Change(soft, deed().soft, {.spent = amount}); }
    void SpendHard(int64_t amount) { Change(hard, deed().hard, {.spent = amount}); }
    void BuySoft(int64_t amount) { Change(soft, deed().soft, {.bought = amount}); }
    void BuyHard(int64_t amount) { Change(hard, deed().hard, {.bought = amount}); }
    void EarnRockets(int64_t amount) { Change(rockets, deed().rockets, {.earned = amount}); }
    void SpendRockets(int64_t amount) { Change(rockets, deed().rockets, {.spent = amount}); }
    void BuyRockets(int64_t amount) { Change(rockets, deed().rockets, {.bought = amount}); }
    /// Counts experience. The caller adds it to the player's level.
    void EarnExperience(int64_t xp);
    void EarnItems(std::string_view id, int64_t count, const std::string& source = {});
    void BuyItems(std::string_view id, int64_t count, const std::string& source = {});
    void BuyItems(std::string_view id, const Price& price, int64_t count, const std::string& source = {});
    /// Nothing happens with an item that the player never had.
    void SpendItems(std::string_view id, int64_t count);
    void BuyZone(int zone, const Price& price, const std::string& source = {}) {
        Once(ZoneItem(zone), [&] { BuyItems(ZoneItem(zone), price, 1, source); });
    }

    bool CanAfford(const Price& price) const {
        return softAmount() >= price.soft && hardAmount() >= price.hard;
    }
    void Pay(const Price& price);

    /// Gives money that everybody gets once. The wallet itself remembers it by its name, so that nobody gets
    /// it twice or not at all, wherever the program ends and on whichever device. Saves and synchronises.
    void GivePresent(const std::string& name, const Price& money);
    /// Gives the player a reward.
    void EarnReward(const Reward& reward, const std::string& source);
    /// Takes the price and gives the reward, with money in place of what the player has already, and saves
    /// both. An empty reward costs nothing.
    RewardResult BuyReward(const Reward& reward, const Price& price, const std::string& source);

    /// Gives what a player needs to begin and does not have yet: the first zone, a bike, clothes and some
    /// money. Saves what has changed.
    void TakeStartEquipment();

    static Utils::Path savePath();

    // What the file holds.
    bool hasDataToUpload = false;  ///< changed since the last synchronisation began
    bool isUploadingData = false;  ///< that one sends changes
    Engine::DateTime lastSyncTime;
    Currency soft;
    Currency hard;
    Currency rockets;
    Engine::OrderedMap<std::string, Currency> items;  ///< by id
    std::vector<std::string> newItems;                ///< changed since the last synchronisation began
    std::vector<std::string> uploadItems;             ///< sent with it and not yet confirmed
    int64_t modificationDate = 0;                     ///< by the server
    std::vector<Deed> deeds;                          ///< in the counters, but not yet in the server's
    std::vector<std::string> doneOnce;                ///< the latest names, the newest last
    std::string serverRun;  ///< that answered last; empty when the server is to be told all

    ENGINE_DESCRIBE(Wallet, (), hasDataToUpload, isUploadingData, lastSyncTime, soft, hard, rockets, items,
                    newItems, uploadItems, modificationDate, deeds, doneOnce, serverRun)

private:
    using SynchronizeWallet = API::Qrux::SynchronizeWallet;

    static constexpr const char* startGift = "startup_gift";  ///< what every wallet begins with

    /// The deed that changes belong to now.
    Deed& deed();
    Deed SumOfDeeds() const;
    void RememberDeed(const std::string& name);
    void CountOnce(const std::string& name, const std::function<void()>& change);
    void Change(Currency& counters, Currency& ofDeed, const Currency& more);
    void ChangeItem(std::string_view id, const Currency& more);
    void ReportPurchase(const Reward& reward, const Price& price, const std::string& source) const;
    void AddExperience(int xp);

    Engine::Promise<> Exchange(Engine::Component& helper);
    void Take(const SynchronizeWallet::Response& answer, const std::vector<Deed>& sent);
    void SendAgain();
    void BeginAnew();
    void FollowExperience() const;

    bool hasLoaded = false;
    std::string run;                 ///< names this run's deeds; empty before the first one
    int64_t runDeeds = 0;            ///< how many it has had
    std::optional<size_t> openDeed;  ///< to which changes belong
    std::optional<Engine::Promise<>> synchronizing;
    Engine::DateTime lastRequestFailureTime;
    int failureCount = 0;
    std::optional<std::string> itemsCursor;
};

}  // namespace ZarvoNet::Qrux
