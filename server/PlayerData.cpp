#include "game/backend/api/PlayerData.h"

#include "server/Operations.h"

#include <algorithm>
#include <optional>
#include <set>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

constexpr int64_t maximumFields = 2000;         // of a player
constexpr int64_t mostBytesOfFields = 8 << 20;  // all of his; the records of the game take a tenth of that
constexpr int64_t maximumItems = 20'000;        // in a wallet
constexpr size_t maximumDeeds = 10'000;         // in a request
constexpr int64_t maximumCount = 1'000'000'000'000'000;

// --- Records

void StoreFields(Call& call, const SetUserData::Request& request, SetUserData::Response& answer) {
    Call::CheckCount(request.fields.size(), "fields", maximumFields);
    for (const SetUserData::Field& field : request.fields) {
        Call::CheckText(field.id, "A field's id");
        Call::CheckText(field.value, "A field's value", mostBytesOfFields);
        const auto stored = call.database.Find<int64_t>(
            "SELECT timestamp FROM fields WHERE userId = ? AND id IN (?, ?) ORDER BY timestamp DESC",
            call.userId, field.id, GetUserDataUpdates::deletion);
        if (stored && *stored >= field.timestamp) {
            if (*stored > field.timestamp) answer.outOfDateKeys.push_back(field.id);
            continue;
        }
        call.database.Run(
            "INSERT OR REPLACE INTO fields (userId, id, value, isPublic, timestamp, arrival) "
            "VALUES (?, ?, ?, ?, ?, ?)",
            call.userId, field.id, field.value, field.isPublic, field.timestamp, call.now);
    }
    const auto [count, bytes] = *call.database.Find<int64_t, int64_t>(
        "SELECT count(*), total(length(CAST(value AS BLOB))) FROM fields WHERE userId = ?", call.userId);
    if (count > maximumFields || bytes > mostBytesOfFields)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There are too many fields");
}

void ListUpdates(Call& call, const GetUserDataUpdates::Request& request,
                 GetUserDataUpdates::Response& answer) {
    // A field may have arrived while the last answer was on its way, and the clocks of devices differ.
    constexpr int64_t overlap = 10 * 60 * 1000;
    for (auto& [id, value, timestamp] : call.database.Select<std::string, std::string, int64_t>(
             "SELECT id, value, timestamp FROM fields WHERE userId = ? AND arrival >= ?", call.userId,
             std::max(request.timestamp, overlap) - overlap))
        answer.fields[id] = {std::move(value), timestamp};
}

void ReadFields(Call& call, const GetUserData::Request& request, GetUserData::Response& answer) {
    const std::string userId = request.userId.value_or(call.userId);
    Call::CheckCount(request.keys.size(), "keys", maximumFields);
    for (const std::string& key : request.keys)
        if (auto value = call.database.Find<std::string>(
                "SELECT value FROM fields WHERE userId = ? AND id = ? AND (isPublic OR ?)", userId, key,
                userId == call.userId))
            answer.fields[key] = std::move(*value);
}

// --- Wallet

using Currency = SynchronizeWallet::Currency;
using Deed = SynchronizeWallet::Deed;

void CheckCounters(const Currency& counters) {
    for (const int64_t counter : {counters.earned, counters.spent, counters.bought})
        if (counter < 0 || counter > maximumCount)
            throw Refusal(ResponseStatus::WRONG_PARAMETERS, "A wallet never holds less than nothing");
}

std::optional<Currency> Find(Call& call, bool isItem, std::string_view id) {
    return call.database.Find<Currency>(
        "SELECT earned, spent, bought FROM counters WHERE userId = ? AND isItem = ? AND id = ?", call.userId,
        isItem, id);
}

// Raises the stored counters to those given. Returns whether any has risen.
bool Raise(Call& call, bool isItem, std::string_view id, const Currency& counters) {
    CheckCounters(counters);
    const auto known = Find(call, isItem, id);
    const Currency stored = known.value_or(Currency());
    if (known && counters.earned <= stored.earned && counters.spent <= stored.spent &&
        counters.bought <= stored.bought)
        return false;
    call.database.Run(
        "INSERT OR REPLACE INTO counters (userId, isItem, id, earned, spent, bought) "
        "VALUES (?, ?, ?, ?, ?, ?)",
        call.userId, isItem, id, std::max(counters.earned, stored.earned),
        std::max(counters.spent, stored.spent), std::max(counters.bought, stored.bought));
    return true;
}

void Add(Call& call, const Deed& deed, bool isItem, std::string_view id, const Currency& more) {
    CheckCounters(more);
    Call::CheckText(id, "An item's id");
    constexpr std::string_view addition =
        " ON CONFLICT DO UPDATE SET earned = earned + excluded.earned, spent = spent + excluded.spent, "
        "bought = bought + excluded.bought";
    static const std::string toCounters =
        "INSERT INTO counters (userId, isItem, id, earned, spent, bought) VALUES (?, ?, ?, ?, ?, ?)" +
        std::string(addition);
    static const std::string toCounted =
        "INSERT INTO counted (userId, isItem, id, deed, earned, spent, bought) VALUES (?, ?, ?, ?, ?, ?, ?)" +
        std::string(addition);
    call.database.Run(toCounters, call.userId, isItem, id, more.earned, more.spent, more.bought);
    call.database.Run(toCounted, call.userId, isItem, id, deed.happensOnce() ? deed.name : "", more.earned,
                      more.spent, more.bought);
}

// The number under which a deed is known. Those that happen only once have no need of their own: they get the
// wallet's next stamp, by which devices know what is news.
std::optional<int64_t> FindDeed(Call& call, std::string_view name) {
    return call.database.Find<int64_t>("SELECT number FROM deeds WHERE userId = ? AND name = ?", call.userId,
                                       name);
}

void KeepDeed(Call& call, std::string_view name, int64_t number) {
    call.database.Run("INSERT OR REPLACE INTO deeds (userId, name, number) VALUES (?, ?, ?)", call.userId,
                      name, number);
}

// Counts a deed, unless that has been done. Its answer may have been lost, or another device had it first.
bool Count(Call& call, const Deed& deed, int64_t nextStamp) {
    Call::CheckText(deed.name, "A deed's name");
    if (FindDeed(call, deed.name).value_or(0) >= deed.number) return false;
    KeepDeed(call, deed.name, deed.happensOnce() ? nextStamp : deed.number);
    Add(call, deed, false, "soft", deed.soft);
    Add(call, deed, false, "hard", deed.hard);
    Add(call, deed, false, "rockets", deed.rockets);
    for (const auto& [id, item] : deed.items) Add(call, deed, true, id, item);
    return true;
}

void CheckSize(const SynchronizeWallet::Request& request) {
    Call::CheckCount(request.deeds.size(), "deeds", maximumDeeds);
    size_t items = request.items.size();
    for (const Deed& deed : request.deeds) items += deed.items.size();
    Call::CheckCount(items, "items", maximumItems);
}

// The counters of a device hold a deed. Returns whether that is news, or another device of his has done it
// again since the start.
bool TakeOver(Call& call, const std::string& deed, int64_t nextStamp) {
    Call::CheckText(deed, "A deed's name");
    if (!FindDeed(call, deed)) {
        KeepDeed(call, deed, nextStamp);
        return true;
    }
    if (!call.database.Find<int>("SELECT 1 FROM counted WHERE userId = ? AND deed = ?", call.userId, deed))
        return false;
    call.database.Run(
        "UPDATE counters SET earned = counters.earned - again.earned, spent = counters.spent - again.spent, "
        "bought = counters.bought - again.bought FROM counted AS again WHERE again.userId = counters.userId "
        "AND again.isItem = counters.isItem AND again.id = counters.id AND counters.userId = ? AND "
        "again.deed = ?",
        call.userId, deed);
    call.database.Run("DELETE FROM counted WHERE userId = ? AND deed = ?", call.userId, deed);
    return true;
}

// After a start the database may be that of an earlier day. Then each device knows what it held when the
// server last answered it, and the one that asked last knows all. So the counters are the highest that any
// device has, and on top of them what was counted since the start. Returns whether anything was news.
bool TakeOver(Call& call, const SynchronizeWallet::Request& request, int64_t nextStamp) {
    Call::CheckCount(request.doneOnce.size(), "deeds", maximumDeeds);
    bool hasChanged = false;
    // Who comes from another server may have heard here what was counted since the start: nothing is added.
    const bool isFromElsewhere = request.modificationDate == 0;
    for (const std::string& deed : request.doneOnce)
        if (deed != SynchronizeWallet::emptying && !(isFromElsewhere && FindDeed(call, deed)))
            hasChanged |= TakeOver(call, deed, nextStamp);
    const auto raise = [&](bool isItem, std::string_view id, const Currency& known) {
        CheckCounters(known);
        if (isFromElsewhere) {
            hasChanged |= Raise(call, isItem, id, known);
            return;
        }
        const auto counted = *call.database.Find<Currency>(
            "SELECT sum(earned) AS earned, sum(spent) AS spent, sum(bought) AS bought FROM counted "
            "WHERE userId = ? AND isItem = ? AND id = ?",
            call.userId, isItem, id);
        hasChanged |= Raise(call, isItem, id, known + counted);
    };
    raise(false, "soft", request.soft);
    raise(false, "hard", request.hard);
    raise(false, "rockets", request.rockets);
    for (const SynchronizeWallet::Item& item : request.items) {
        Call::CheckText(item.id, "An item's id");
        raise(true, item.id, item);
    }
    return hasChanged;
}

// Kept like deeds, for what each device has to hear of once: the player has deleted his wallet, or the
// database was found to be older than what one of them knew. Storage notes that of each copy.
constexpr std::string_view emptying = SynchronizeWallet::emptying, loss = Storage::loss;

// All that a device gets which has not heard of the changes since one.
void ListAll(Call& call, int64_t since, SynchronizeWallet::Response& answer) {
    answer.items = call.database.Select<SynchronizeWallet::Item>(
        "SELECT id, earned, spent, bought FROM counters WHERE userId = ? AND isItem", call.userId);
    answer.doneOnce = call.database.Select<std::string>(
        "SELECT name FROM (SELECT name, number FROM deeds WHERE userId = ? AND name NOT GLOB ? AND "
        "name NOT IN (?, ?) AND number >= ? ORDER BY number DESC LIMIT ?) ORDER BY number",
        call.userId, std::string(Deed::runMark) + '*', emptying, loss, since,
        SynchronizeWallet::mostDoneOnce);
}

// All that a device gets which has: the items of the deeds that it has just told.
void ListCounted(Call& call, const SynchronizeWallet::Request& request, SynchronizeWallet::Response& answer) {
    std::set<std::string_view> counted;
    for (const Deed& deed : request.deeds)
        for (const auto& [id, item] : deed.items)
            if (counted.insert(id).second)
                answer.items.push_back({Find(call, true, id).value_or(Currency()), id});
}

void MergeWallet(Call& call, const SynchronizeWallet::Request& request, SynchronizeWallet::Response& answer) {
    CheckSize(request);
    const auto stamp =
        call.database.Find<int64_t>("SELECT modified FROM wallets WHERE userId = ?", call.userId).value_or(0);
    const int64_t nextStamp = std::max(call.now, stamp + 1);
    const int64_t known = request.modificationDate;  // the last change that the device has heard of
    const bool isOfFirstVersion = request.walletVersion < 2;
    answer.serverRun = *call.database.Find<std::string>("SELECT name FROM serverRun");

    int64_t heard = 0;  // the change since which the device has to hear of everything
    bool hasChanged = false;
    if (known < FindDeed(call, emptying).value_or(0)) {
        // Emptied: the player has deleted all that the device knows.
        answer.wasEmptied = true;
    } else if (request.serverRun == answer.serverRun) {
        // It follows: whatever it knows, this database has told it.
        heard = known;
    } else if (!request.serverRun.empty()) {
        // First sight since the server was started: it shall tell all that it knows.
        answer.lacksItems = true;
        return;
    } else if (TakeOver(call, request, nextStamp) || known > stamp) {
        // The database is older than what the device knows; unless that has never been in one, as what
        // clients of the first version have earned.
        hasChanged = true;
        answer.hasLostData = known > 0 && !isOfFirstVersion;
        if (answer.hasLostData) KeepDeed(call, loss, nextStamp);
    }
    // Another device may have found out.
    if (!answer.wasEmptied && known > 0 && known < FindDeed(call, loss).value_or(0))
        answer.hasLostData = true;

    for (const Deed& deed : request.deeds) hasChanged |= Count(call, deed, nextStamp);
    answer.soft = Find(call, false, "soft").value_or(Currency());
    answer.hard = Find(call, false, "hard").value_or(Currency());
    answer.rockets = Find(call, false, "rockets").value_or(Currency());
    answer.hasCountedDeeds = true;
    answer.modificationDate = hasChanged ? nextStamp : stamp;
    if (hasChanged)
        call.database.Run("INSERT OR REPLACE INTO wallets (userId, modified) VALUES (?, ?)", call.userId,
                          answer.modificationDate);

    const int64_t count = *call.database.Find<int64_t>(
        "SELECT count(*) FROM counters WHERE userId = ? AND isItem", call.userId);
    if (count > maximumItems) throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There are too many items");
    if (isOfFirstVersion) {
        // It never says which run of the server it has heard, so nothing may be added to what it knows now.
        call.database.Run("DELETE FROM counted WHERE userId = ?", call.userId);
        answer.lacksItems = request.totalItemCount > count;
    }
    if (heard == stamp && request.totalItemCount == count)
        ListCounted(call, request, answer);
    else
        ListAll(call, heard, answer);
}

}  // namespace

void AddPlayerDataOperations(Operations& operations) {
    operations.Change<SetUserData>(For::Players, StoreFields);
    operations.Read<GetUserDataUpdates>(For::Players, ListUpdates);
    operations.Read<GetUserData>(For::Everybody, ReadFields);
    operations.Change<SynchronizeWallet>(For::Players, MergeWallet);
}

}  // namespace BackEnd
