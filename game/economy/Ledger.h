#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/api/PlayerData.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace ZarvoNet::Qrux {

/// The books of what the player has. They keep no balances but counters that only grow, and beside them the
/// deeds: what happened on this device that the server has not counted yet. Whatever changes a counter stands
/// in a deed, too.
class Ledger {
public:
    using Currency = API::Qrux::SynchronizeWallet::Currency;
    using Deed = API::Qrux::SynchronizeWallet::Deed;

    int64_t softAmount() const { return soft.amount(); }
    int64_t hardAmount() const { return hard.amount(); }
    /// How many the player has of an item.
    int64_t NumItems(std::string_view id) const;
    bool OwnsItem(std::string_view id) const { return NumItems(id) > 0; }

    /// Makes changes that the player can make only once: to open a certain gear bag, to be paid for a place
    /// on a track. Where another device of his has made them too, they count once. False when he is known to
    /// have made them before; then nothing happens. One such deed may be a part of another; then each counts
    /// once.
    bool Once(const std::string& name, const std::function<void()>& change);
    /// Whether he has on any device, as far as this one has heard, and among the latest ones.
    bool WasDone(std::string_view name) const;

    Currency soft;
    Currency hard;
    Currency rockets;
    Engine::OrderedMap<std::string, Currency> items;  ///< by id
    std::vector<Deed> deeds;                          ///< in the counters, but not yet in the server's
    std::vector<std::string> doneOnce;                ///< the latest names, the newest last
    bool hasDataToUpload = false;                     ///< changed since the last synchronisation began
    std::vector<std::string> newItems;                ///< the items among that

protected:
    void ChangeSoft(const Currency& more) { Change(soft, deed().soft, more); }
    void ChangeHard(const Currency& more) { Change(hard, deed().hard, more); }
    void ChangeRockets(const Currency& more) { Change(rockets, deed().rockets, more); }
    void ChangeItem(std::string_view id, const Currency& more);
    /// Like Once, for what the caller knows to be new here.
    void CountOnce(const std::string& name, const std::function<void()>& change);

    Deed SumOfDeeds() const;
    void RememberDeed(const std::string& name);
    /// What has happened so far stays as it is: the next change begins another deed.
    void CloseDeed() { openDeed.reset(); }
    /// Adds an id to a list that holds each of them once.
    static void AddOnce(std::vector<std::string>& ids, std::string_view id);

private:
    /// The deed that changes belong to now.
    Deed& deed();
    void Change(Currency& counters, Currency& ofDeed, const Currency& more);

    std::string run;                 ///< names this run's deeds; empty before the first one
    int64_t runDeeds = 0;            ///< how many it has had
    std::optional<size_t> openDeed;  ///< to which changes belong
};

}  // namespace ZarvoNet::Qrux
