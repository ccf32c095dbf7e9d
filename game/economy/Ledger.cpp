/*
 * Books each change twice: in the growing counters and in a deed that records it for the server.
 * Plain changes gather in a deed of this run, which deed() opens on demand, while Once gives a
 * named change a deed of its own.
 */
#include "game/economy/Ledger.h"

#include "game/foundation/RandomExt.h"

#include <algorithm>
#include <utility>

namespace ZarvoNet::Qrux {

using API::Qrux::SynchronizeWallet;

int64_t Ledger::NumItems(std::string_view id) const {
    const auto found = items.find(id);
    return found == items.end() ? 0 : found->second.amount();
}

// --- Deeds

Ledger::Deed& Ledger::deed() {
    if (!openDeed) {
        // The deeds of a run share its name; their number tells them apart.
        if (run.empty()) run = std::string(Deed::runMark) + RandomExt::Digits(24);
        openDeed = deeds.size();
        deeds.push_back({.name = run, .number = ++runDeeds});
    }
    return deeds[*openDeed];
}

Ledger::Deed Ledger::SumOfDeeds() const {
    Deed sum;
    for (const Deed& one : deeds) {
        sum.soft = sum.soft + one.soft;
        sum.hard = sum.hard + one.hard;
        sum.rockets = sum.rockets + one.rockets;
        for (const auto& [id, item] : one.items) sum.items[id] = sum.items[id] + item;
    }
    return sum;
}

bool Ledger::WasDone(std::string_view name) const {
    return std::ranges::find(doneOnce, name) != doneOnce.end();
}

bool Ledger::Once(const std::string& name, const std::function<void()>& change) {
    if (WasDone(name)) return false;
    // The name is noted before the change runs, so the same name inside it is refused.
    RememberDeed(name);
    CountOnce(name, change);
    return true;
}

void Ledger::RememberDeed(const std::string& name) {
    // At the limit the oldest name gives way, and WasDone no longer knows it.
    if (doneOnce.size() >= SynchronizeWallet::mostDoneOnce) doneOnce.erase(doneOnce.begin());
    doneOnce.push_back(name);
}

void Ledger::CountOnce(const std::string& name, const std::function<void()>& change) {
    // An index is kept, not a reference, as push_back may move the deeds. A deed begun inside
    // another is the open one for its own changes only; then the outer one goes on.
    const auto around = std::exchange(openDeed, deeds.size());
    deeds.push_back({.name = name});
    hasDataToUpload = true;  // also when it changes nothing, as others have to hear that it is over
    change();
    openDeed = around;
}

// --- Counters

void Ledger::Change(Currency& counters, Currency& ofDeed, const Currency& more) {
    counters = counters + more;
    ofDeed = ofDeed + more;
    hasDataToUpload = true;
}

void Ledger::ChangeItem(std::string_view id, const Currency& more) {
    AddOnce(newItems, id);
    Change(items[id], deed().items[id], more);
}

void Ledger::AddOnce(std::vector<std::string>& ids, std::string_view id) {
    if (std::ranges::find(ids, id) == ids.end()) ids.emplace_back(id);
}

}  // namespace ZarvoNet::Qrux
