/*
 * Keeps the times of a board in scores and, beside them, running counts by second and by stretch,
 * from which a place is found without walking the board. SetTime and RemoveTime write a score and
 * pass the difference to ChangeCounts; a score changed without that would leave places wrong.
 * FindPlace adds up the counts before a time and counts single rows only within its stretch.
 * FindPlace, ListTop and ListAround share the order time, turn, userId, and must keep sharing it
 * to agree with each other.
 */
#include "server/Board.h"

#include <algorithm>
#include <span>

namespace BackEnd {
namespace {

// A board counts its times by seconds, and those of each second by stretches of 1/1024 s. So two rows tell a
// place up to the few times that share its stretch, and a new time changes two.
constexpr int64_t mostSeconds = 1024;
constexpr int64_t stretchesInSecond = 1024;

// The last ones also have all slower times.
int64_t SecondOf(double time) {
    // A time of 1500 s gives second 1023; StretchOf then has a rest of 477 s and gives its last
    // stretch, 1023.
    return static_cast<int64_t>(std::min<double>(time, mostSeconds - 1));
}
int64_t StretchOf(double time) {
    // A time of 12.5 s lies in second 12, stretch 512.
    const double rest = time - static_cast<double>(SecondOf(time));
    return static_cast<int64_t>(std::min<double>(rest * stretchesInSecond, stretchesInSecond - 1));
}

// How many times lie up to the end of a second or stretch. A row holds these one after the other, without the
// seconds and stretches that have no time.
struct Part {
    // Times in seconds 3, 3 and 5 make the parts {3, 2} and {5, 3}: sorted by number, with counts
    // that only rise.
    uint32_t number;
    uint32_t count;
};

std::span<const Part> PartsOf(const std::string& row) {
    // The span points into the row, which must outlive it.
    return {reinterpret_cast<const Part*>(row.data()), row.size() / sizeof(Part)};
}

int64_t CountBefore(std::span<const Part> parts, int64_t number) {
    // The last part below the number holds the answer, even if the number has no part itself: with
    // {3, 2} and {5, 3}, there are 2 before 4 and 2 before 5, but 0 before 3.
    const auto part = std::ranges::lower_bound(parts, number, {}, &Part::number);
    return part == parts.begin() ? 0 : std::prev(part)->count;
}

std::string Change(const std::string& row, int64_t number, int change) {
    std::vector<Part> parts(PartsOf(row).begin(), PartsOf(row).end());
    const auto before = static_cast<uint32_t>(CountBefore(parts, number));
    auto part = std::ranges::lower_bound(parts, number, {}, &Part::number);
    if (part == parts.end() || part->number != number)
        part = parts.insert(part, {static_cast<uint32_t>(number), before});
    // Counts run on, so each later part changes too. Adding a time at 4 to {3, 2}, {5, 3} first
    // inserts {4, 2} and ends with {3, 2}, {4, 3}, {5, 4}. A change of -1 wraps around as unsigned
    // and so takes one off.
    for (Part& changed : std::span(part, parts.end())) changed.count += static_cast<uint32_t>(change);
    // A part that adds nothing to those before it has no time left, and rows leave such parts out.
    if (part->count == before) parts.erase(part);
    return {reinterpret_cast<const char*>(parts.data()), parts.size() * sizeof(Part)};
}

}  // namespace

std::vector<std::string> Board::ListOfLevel(Database& database, std::string_view levelId) {
    // The ids go on with a bar; '}' comes next behind it.
    return database.Select<std::string>(
        "SELECT id FROM boards WHERE id IN (?1, 'slow|' || ?1) OR (id > ?1 || '|' AND id < ?1 || '}')",
        levelId);
}

std::optional<double> Board::FindTime(std::string_view userId) const {
    return database->Find<double>("SELECT time FROM scores WHERE boardId = ? AND userId = ?", id, userId);
}

void Board::SetTime(std::string_view userId, double time, const std::optional<std::string>& blobKey) {
    // Read before the write below, which replaces it; the counts need the old time to take it off.
    const auto old = FindTime(userId);
    // Whoever comes to a time later gets a higher turn: after turns 1 and 2 at the same time, the
    // next is 3.
    const auto lastOfEquals = database->Find<int64_t>(
        "SELECT turn FROM scores WHERE boardId = ? AND time = ? ORDER BY turn DESC LIMIT 1", id, time);
    // On a conflict, a plain time is still the stored one, even beside its own assignment. So
    // storing the same time again keeps the turn and replaces just the key.
    database->Run(
        "INSERT INTO scores (boardId, userId, time, turn, blobKey) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET turn = iif(time = excluded.time, turn, excluded.turn), "
        "time = excluded.time, blobKey = excluded.blobKey",
        id, userId, time, lastOfEquals.value_or(0) + 1, blobKey);
    if (old == time) return;
    if (old) ChangeCounts(*old, -1);
    ChangeCounts(time, 1);
}

void Board::RemoveTime(std::string_view userId) {
    // The counts need the time, so this has to come before the row is deleted.
    if (const auto old = FindTime(userId)) ChangeCounts(*old, -1);
    database->Run("DELETE FROM scores WHERE boardId = ? AND userId = ?", id, userId);
}

void Board::SetSum(std::string_view userId, const std::vector<std::string>& boardIds) {
    double sum = 0;
    for (const std::string& summed : boardIds) {
        const auto time = Board(*database, summed).FindTime(userId);
        if (!time) return RemoveTime(userId);
        sum += *time;
    }
    // Without boards the sum would be 0, the fastest time of all, so it is not stored.
    boardIds.empty() ? RemoveTime(userId) : SetTime(userId, sum, std::nullopt);
}

void Board::Clear() {
    database->Run("DELETE FROM scores WHERE boardId = ?", id);
    // The number is the only link to the rows in boardSeconds, so it is read before the board's
    // own row goes. Board 3 has the ids 3072 to 4095 there.
    if (const auto number = database->Find<int64_t>("SELECT number FROM boards WHERE id = ?", id))
        database->Run("DELETE FROM boardSeconds WHERE id BETWEEN ? AND ?", *number * mostSeconds,
                      *number * mostSeconds + mostSeconds - 1);
    database->Run("DELETE FROM boards WHERE id = ?", id);
}

void Board::CountAll(Database& database) {
    // This adds to whatever is counted already; a second run would count each time twice.
    for (const auto& [id, time] : database.Select<std::string, double>("SELECT boardId, time FROM scores"))
        Board(database, id).ChangeCounts(time, 1);
}

void Board::ChangeCounts(double time, int change) {
    // A board gets its row with its first time, numbered one above the highest, with no seconds
    // yet. For a board that has a row, this does nothing.
    database->Run(
        "INSERT OR IGNORE INTO boards (id, number, seconds) "
        "SELECT ?, ifnull(max(number), 0) + 1, x'' FROM boards",
        id);
    const auto [number, seconds] =
        *database->Find<int64_t, std::string>("SELECT number, seconds FROM boards WHERE id = ?", id);
    database->Run("UPDATE boards SET seconds = ? WHERE id = ?",
                  Bytes{Change(seconds, SecondOf(time), change)}, id);
    // SecondOf stays below 1024, so boards never share an id: second 12 of board 3 is 3084.
    const int64_t second = number * mostSeconds + SecondOf(time);
    const auto stretches =
        database->Find<std::string>("SELECT stretches FROM boardSeconds WHERE id = ?", second);
    database->Run("INSERT OR REPLACE INTO boardSeconds (id, stretches) VALUES (?, ?)", second,
                  Bytes{Change(stretches.value_or(""), StretchOf(time), change)});
}

// Only the times that share his stretch are counted one by one.
Board::Place Board::FindPlace(std::string_view userId) const {
    const auto found = database->Find<double, std::string, std::string>(
        "SELECT time, seconds, stretches FROM boards "
        "LEFT JOIN scores ON boardId = boards.id AND userId = ?2 "
        "LEFT JOIN boardSeconds ON boardSeconds.id = number * ?3 + CAST(min(time, ?3 - 1) AS INTEGER) "
        "WHERE boards.id = ?1",
        id, userId, mostSeconds);
    if (!found) return {};  // nobody has a time
    const auto& [time, secondsRow, stretchesRow] = *found;
    const auto seconds = PartsOf(secondsRow), stretches = PartsOf(stretchesRow);
    Place place{.players = CountBefore(seconds, mostSeconds)};
    // Without a time of his own the join finds no stretches, so the rank stays 0 and just the
    // number of players is given.
    if (stretches.empty()) return place;  // others have
    const int64_t stretch = StretchOf(time), before = CountBefore(stretches, stretch);
    place.rank = CountBefore(seconds, SecondOf(time)) + before + 1;
    // Alone in his stretch, he has his rank already. Otherwise those ahead of him in it are added:
    // 100 in earlier seconds, 5 in earlier stretches and 2 ahead in his own make rank 108. The
    // start of a stretch is exact in a double, as 1024 is a power of two, so it agrees with
    // StretchOf.
    if (CountBefore(stretches, stretch + 1) > before + 1)
        place.rank += *database->Find<int64_t>(
            "SELECT count(*) FROM scores WHERE boardId = ?1 AND time >= ?2 AND (time, turn, userId) < "
            "(SELECT time, turn, userId FROM scores WHERE boardId = ?1 AND userId = ?3)",
            id, static_cast<double>(SecondOf(time)) + static_cast<double>(stretch) / stretchesInSecond,
            userId);
    return place;
}

// So a run that many have copied takes one place, not that of everybody behind it.
Board::Place Board::FindSharedPlace(std::string_view userId) const {
    Place place = FindPlace(userId);
    // A rank above 0 means that he has a time, so FindTime can be dereferenced. His own time is
    // among those counted, which makes the first place 1.
    if (place.rank > 0)
        place.rank = *database->Find<int64_t>(
            "SELECT count(DISTINCT time) FROM scores WHERE boardId = ? AND time <= ?", id, *FindTime(userId));
    return place;
}

int64_t Board::FindTurn(const Row& row) const {
    // Turns start at 1, so 0 sorts before all equal times. It is also the answer when the player's
    // time is no longer that of the row.
    return database
        ->Find<int64_t>("SELECT turn FROM scores WHERE boardId = ? AND userId = ? AND time = ?", id,
                        row.userId, row.time)
        .value_or(0);
}

std::vector<Board::Row> Board::ListTop(int count) const {
    return database->Select<Row>(
        "SELECT time, userId FROM scores WHERE boardId = ? ORDER BY time, turn, userId LIMIT ?", id, count);
}

std::vector<Board::Row> Board::ListAround(const Row& row, int count) const {
    const int64_t turn = FindTurn(row);
    const auto from = database->Select<Row>(
        "SELECT time, userId FROM scores WHERE boardId = ? AND (time, turn, userId) >= (?, ?, ?) "
        "ORDER BY time, turn, userId LIMIT ?",
        id, row.time, turn, row.userId, count);
    // For 10 rows with at least 10 from this one on, 5 are read before it; with only 2 from here
    // on, 8 are.
    const auto before = std::max<int64_t>(count / 2, count - static_cast<int64_t>(from.size()));
    auto rows = database->Select<Row>(
        "SELECT time, userId FROM scores WHERE boardId = ? AND (time, turn, userId) < (?, ?, ?) "
        "ORDER BY time DESC, turn DESC, userId DESC LIMIT ?",
        id, row.time, turn, row.userId, before);
    // They were read backwards to get the nearest ones, and now go back into board order.
    std::ranges::reverse(rows);
    rows.insert(rows.end(), from.begin(), from.end());
    // Both parts together can be too long: 5 before and 10 from the row on lose the last 5.
    rows.resize(std::min(rows.size(), static_cast<size_t>(count)));
    return rows;
}

}  // namespace BackEnd
