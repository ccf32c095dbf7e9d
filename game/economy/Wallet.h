#pragma once

#include "game/economy/Price.h"
#include "game/economy/RewardResult.h"
#include "game/economy/SharedLedger.h"
#include "game/foundation/Path.h"

struct Reward;

namespace ZarvoNet::Qrux {

/// All that the player owns: currencies, parts, colours, garments, zones, experience. Here is what he earns,
/// buys and is given; Ledger keeps the books, and SharedLedger brings them together with the server's.
///
/// Nobody checks balances here: ask CanAfford first. After a change, call Save and then Synchronize.
class Wallet final : public SharedLedger {
public:
    /// The item that counts the experience of the player's life. His level follows from it.
    static constexpr const char* experienceItem = "experience";
    /// The preference that is set while the player has not seen in his garage what he got.
    static constexpr const char* unseenItemsKey = "hasUnseenGarageItems";

    /// Reads the wallet of who is signed in. Never rejected: without a file, or with one that cannot be read
    /// and is set aside, the wallet is empty.
    static Engine::Promise<> Load(Engine::Component& listener);
    Engine::Promise<> Save() override;

    bool OwnsZone(int zone) const;
    static std::string ZoneItem(int zone) { return "Zone_" + std::to_string(zone); }
    /// Whether the player had money before what happens only once had names. What he did until then has none.
    bool isOlderThanNames() const { return !WasDone(startGift); }

    // A source says where something came from, for the reports; nothing is reported without one.
    void EarnSoft(int64_t amount, const std::string& source = {});
    void EarnHard(int64_t amount, const std::string& source = {});
    void SpendSoft(int64_t amount) { ChangeSoft({.spent = amount}); }
    void SpendHard(int64_t amount) { ChangeHard({.spent = amount}); }
    void BuySoft(int64_t amount) { ChangeSoft({.bought = amount}); }
    void BuyHard(int64_t amount) { ChangeHard({.bought = amount}); }
    void EarnRockets(int64_t amount) { ChangeRockets({.earned = amount}); }
    void SpendRockets(int64_t amount) { ChangeRockets({.spent = amount}); }
    void BuyRockets(int64_t amount) { ChangeRockets({.bought = amount}); }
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
    ENGINE_DESCRIBE(Wallet, (), hasDataToUpload, isUploadingData, lastSyncTime, soft, hard, rockets, items,
                    newItems, uploadItems, modificationDate, deeds, doneOnce, serverRun)

private:
    static constexpr const char* startGift = "startup_gift";  ///< what every wallet begins with

    void OnSynchronized(bool wasEmptied) override;
    void BeginAnew();
    void FollowExperience() const;
    void AddExperience(int xp);
    void ReportPurchase(const Reward& reward, const Price& price, const std::string& source) const;
};

}  // namespace ZarvoNet::Qrux
