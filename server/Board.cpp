#include "server/Board.h"

#include <algorithm>

namespace BackEnd {
namespace {

// A stretch of the lowest level is 1/1024 s long, one of each other level 32 times as long as those below.
// The only one of the highest level holds the whole board.
constexpr double stretchesPerSecond = 1024;
constexpr int64_t stretchesInNext = 32;
constexpr int highestLevel = 4;

int64_t LowestStretch(double time) {
    constexpr int64_t last = (1 << 20) - 1;  // also has all slower times
    return std::min(static_cast<int64_t>(std::min(time, 1e6) * stretchesPerSecond), last);
}

std::vector<Board::Row> Rows(std::vector<std::tuple<double, std::string>> found) {
    std::vector<Board::Row> rows;
    for (auto& [time, userId] : found) rows.push_back({time, std::move(userId)});
    return rows;
}

}  // namespace

std::vector<std::string> Board::ListOfLevel(Database& database, std::string_view levelId) {
    // The ids go on with a bar; '}' comes next behind it.
    return database.Select<std::string>(
        "SELECT DISTINCT boardId FROM scoreCounts WHERE boardId IN (?1, 'slow|' || ?1) OR "
        "(boardId > ?1 || '|' AND boardId < ?1 || '}')",
        levelId);
}

std::optional<double> Board::FindTime(std::string_view userId) const {
    return database->Find<double>("SELECT time FROM scores WHERE boardId = ? AND userId = ?", id, userId);
}

void Board::SetTime(std::string_view userId, double time, const std::optional<std::string>& blobKey) {
    if (const auto old = FindTime(userId)) ChangeCounts(*old, -1);
    database->Run(
        "INSERT INTO scores (boardId, userId, time, blobKey) VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET time = excluded.time, blobKey = excluded.blobKey",
        id, userId, time, blobKey);
    ChangeCounts(time, 1);
}

void Board::Clear() {
    database->Run("DELETE FROM scores WHERE boardId = ?", id);
    database->Run("DELETE FROM scoreCounts WHERE boardId = ?", id);
}

void Board::CountAll(Database& database) {
    for (const auto& [id, time] : database.Select<std::string, double>("SELECT boardId, time FROM scores"))
        Board(database, id).ChangeCounts(time, 1);
}

void Board::ChangeCounts(double time, int change) {
    int64_t stretch = LowestStretch(time);
    for (int level = 0; level <= highestLevel; ++level, stretch /= stretchesInNext)
        database->Run(
            "INSERT INTO scoreCounts (boardId, level, stretch, count) VALUES (?, ?, ?, ?) "
            "ON CONFLICT DO UPDATE SET count = count + excluded.count",
            id, level, stretch, change);
}

int64_t Board::Count() const {
    return database
        ->Find<int64_t>("SELECT count FROM scoreCounts WHERE boardId = ? AND level = ? AND stretch = 0", id,
                        highestLevel)
        .value_or(0);
}

// Counts one by one in the same lowest stretch, and on each other level the stretches from the start of the
// next longer one on. A single statement does it: players ask for their places on hundreds of boards at once.
int64_t Board::CountBefore(const Row& row) const {
    constexpr int64_t n = stretchesInNext;
    static_assert(highestLevel == 4, "the statement goes through all levels below");
    const int64_t stretch = LowestStretch(row.time);
    return *database->Find<int64_t>(
        "WITH levels (level, behind) AS (VALUES (0, ?5), (1, ?6), (2, ?7), (3, ?8)) "
        "SELECT (SELECT count(*) FROM scores WHERE boardId = ?1 AND time >= ?2 AND (time, userId) < (?3, ?4))"
        " + (SELECT total(count) FROM levels CROSS JOIN scoreCounts AS counts ON boardId = ?1 AND "
        "counts.level = levels.level AND stretch >= behind / ?9 * ?9 AND stretch < behind)",
        id, static_cast<double>(stretch) / stretchesPerSecond, row.time, row.userId, stretch, stretch / n,
        stretch / (n * n), stretch / (n * n * n), n);
}

std::vector<Board::Row> Board::ListTop(int count) const {
    return Rows(database->Select<double, std::string>(
        "SELECT time, userId FROM scores WHERE boardId = ? ORDER BY time, userId LIMIT ?", id, count));
}

std::vector<Board::Row> Board::ListAround(const Row& row, int count) const {
    const auto from = database->Select<double, std::string>(
        "SELECT time, userId FROM scores WHERE boardId = ? AND (time, userId) >= (?, ?) "
        "ORDER BY time, userId LIMIT ?",
        id, row.time, row.userId, count);
    const auto before = std::max<int64_t>(count / 2, count - static_cast<int64_t>(from.size()));
    auto rows = database->Select<double, std::string>(
        "SELECT time, userId FROM scores WHERE boardId = ? AND (time, userId) < (?, ?) "
        "ORDER BY time DESC, userId DESC LIMIT ?",
        id, row.time, row.userId, before);
    std::ranges::reverse(rows);
    rows.insert(rows.end(), from.begin(), from.end());
    rows.resize(std::min(rows.size(), static_cast<size_t>(count)));
    return Rows(std::move(rows));
}

}  // namespace BackEnd
