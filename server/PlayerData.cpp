#include "game/backend/api/PlayerData.h"

#include "server/Operations.h"

#include <algorithm>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

constexpr int64_t maximumFields = 2000;         // of a player
constexpr int64_t mostBytesOfFields = 8 << 20;  // all of his; the records of the game take a tenth of that
constexpr int64_t maximumItems = 20'000;        // in a wallet

// --- Records

void StoreFields(Call& call, const SetUserData::Request& request, SetUserData::Response& answer) {
    for (const SetUserData::Field& field : request.fields) {
        Call::CheckText(field.id, "A field's id");
        Call::CheckText(field.value, "A field's value", mostBytesOfFields);
        const auto stored = call.database.Find<int64_t>(
            "SELECT timestamp FROM fields WHERE userId = ? AND id = ?", call.userId, field.id);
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

// Raises the stored counters to those given, or gives the larger stored ones. Returns whether any has risen.
bool Merge(Call& call, bool isItem, std::string_view id, Currency& counters) {
    if (counters.earned < 0 || counters.spent < 0 || counters.bought < 0)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "A wallet never holds less than nothing");
    const auto stored = call.database.Find<int64_t, int64_t, int64_t>(
        "SELECT earned, spent, bought FROM counters WHERE userId = ? AND isItem = ? AND id = ?", call.userId,
        isItem, id);
    const auto [earned, spent, bought] = stored.value_or(std::tuple(int64_t{0}, int64_t{0}, int64_t{0}));
    const bool hasRisen =
        !stored || counters.earned > earned || counters.spent > spent || counters.bought > bought;
    counters.earned = std::max(counters.earned, earned);
    counters.spent = std::max(counters.spent, spent);
    counters.bought = std::max(counters.bought, bought);
    if (hasRisen)
        call.database.Run(
            "INSERT OR REPLACE INTO counters (userId, isItem, id, earned, spent, bought) "
            "VALUES (?, ?, ?, ?, ?, ?)",
            call.userId, isItem, id, counters.earned, counters.spent, counters.bought);
    return hasRisen;
}

void MergeWallet(Call& call, const SynchronizeWallet::Request& request, SynchronizeWallet::Response& answer) {
    answer.soft = request.soft;
    answer.hard = request.hard;
    answer.rockets = request.rockets;
    bool hasChanged = Merge(call, false, "soft", answer.soft);
    hasChanged |= Merge(call, false, "hard", answer.hard);
    hasChanged |= Merge(call, false, "rockets", answer.rockets);
    for (SynchronizeWallet::Item item : request.items) {
        Call::CheckText(item.id, "An item's id");
        hasChanged |= Merge(call, true, item.id, item);
    }
    const int64_t count = *call.database.Find<int64_t>(
        "SELECT count(*) FROM counters WHERE userId = ? AND isItem", call.userId);
    if (count > maximumItems) throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There are too many items");

    const int64_t stamp =
        call.database.Find<int64_t>("SELECT modified FROM wallets WHERE userId = ?", call.userId).value_or(0);
    answer.modificationDate = hasChanged ? std::max(call.now, stamp + 1) : stamp;
    if (hasChanged)
        call.database.Run("INSERT OR REPLACE INTO wallets (userId, modified) VALUES (?, ?)", call.userId,
                          answer.modificationDate);

    // The device has seen everything when it knows the last stamp and has as many items.
    if (request.modificationDate == stamp && request.totalItemCount == count) return;
    for (const auto& [id, earned, spent, bought] :
         call.database.Select<std::string, int64_t, int64_t, int64_t>(
             "SELECT id, earned, spent, bought FROM counters WHERE userId = ? AND isItem", call.userId))
        answer.items.push_back({{earned, spent, bought}, id});
}

}  // namespace

void AddPlayerDataOperations(Operations& operations) {
    operations.Change<SetUserData>(For::Players, StoreFields);
    operations.Read<GetUserDataUpdates>(For::Players, ListUpdates);
    operations.Read<GetUserData>(For::Everybody, ReadFields);
    operations.Change<SynchronizeWallet>(For::Players, MergeWallet);
}

}  // namespace BackEnd
