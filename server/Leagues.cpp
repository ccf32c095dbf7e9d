/*
 * Keeps the trophies of versus players and turns them into leagues, progress and ranked lists. Set
 * writes a standing to versusPlayers and, as a time, to a board; the lists read only that board
 * and turn its times back into trophies. The floors of the leagues, read once from a table, decide
 * every tier.
 */
#include "server/Leagues.h"

#include "server/GameData.h"

#include <algorithm>
#include <cmath>

namespace BackEnd::Leagues {
namespace {

// The order by trophies is a board too, on which every trophy makes a player a millisecond faster.
constexpr std::string_view boardId = "versus";
constexpr int mostTrophies = 1'000'000;
constexpr double trophiesPerSecond = 1000;
constexpr int pageSize = 50;

// Trophies from the beginning of a league to the next one.
double RoomOf(size_t league) {
    // The last league has no next floor to measure to, so this stands in for its width.
    constexpr int lastRoom = 600;
    const auto& floors = Floors();
    return league + 1 < floors.size() ? floors[league + 1] - floors[league] : lastRoom;
}

// More trophies make a shorter time: 1,500 become 998.5 seconds. Beyond mostTrophies all share the
// time 0.
double TimeOf(int trophies) {
    return (mostTrophies - std::min(trophies, mostTrophies)) / trophiesPerSecond;
}

// Rounds, because a time such as 998.499 has no exact double, and cutting could lose a trophy.
int TrophiesOf(double time) {
    return mostTrophies - static_cast<int>(std::lround(time * trophiesPerSecond));
}

std::vector<Row> List(Database& database, int tier, const Board::Row& centre) {
    const Board board(database, boardId);
    std::vector<Row> rows;
    // Rows around the top of a league may belong to the next one, so twice a page is fetched and
    // the tier sorts them out.
    for (const Board::Row& row : board.ListAround(centre, 2 * pageSize)) {
        const int trophies = TrophiesOf(row.time);
        if (TierOf(trophies) != tier || rows.size() == pageSize) continue;
        // Only the first row needs a lookup. The others count on from it, as players of one tier
        // stand next to each other on a board ordered by trophies.
        const int64_t rank = rows.empty() ? board.FindPlace(row.userId).rank : rows.back().rank + 1;
        rows.push_back({rank, trophies, row.userId});
    }
    return rows;
}

}  // namespace

const std::vector<int>& Floors() {
    static const auto floors = [] {
        std::vector<int> read;
        for (const auto& cells : GameData::ReadTable("Versus Ranking.csv", 7))
            if (cells[0] != "Tier") read.push_back(std::stoi(cells[4]));
        return read;
    }();
    return floors;
}

// Counts the floors that are not above the trophies, which must therefore ascend in the table.
// With floors 0, 100 and 300, 99 trophies give 1 and 100 give 2. Whoever is below the first floor
// is still in league 1.
int TierOf(int trophies) {
    const auto next = std::ranges::upper_bound(Floors(), trophies);
    return std::max(static_cast<int>(next - Floors().begin()), 1);
}

// Each league takes an equal part of the way, however wide it is. With floors 0, 100 and 300, 200
// trophies are half through the second league: (1 + 0.5) / 3 = 0.5.
double ProgressOf(int trophies) {
    const auto league = static_cast<size_t>(TierOf(trophies) - 1);
    const double share = static_cast<double>(trophies - Floors()[league]) / RoomOf(league);
    return (static_cast<double>(league) + std::clamp(share, 0.0, 1.0)) / static_cast<double>(Floors().size());
}

int TrophiesAt(double progress) {
    const double place = progress * static_cast<double>(Floors().size());
    // Progress 1 would point behind the last league; the limit keeps it there with a share of 1,
    // so it leads to that floor plus 600.
    const size_t league = std::min(static_cast<size_t>(place), Floors().size() - 1);
    return Floors()[league] + static_cast<int>(RoomOf(league) * (place - static_cast<double>(league)));
}

Standing Find(Database& database, const std::string& userId) {
    return database
        .Find<Standing>("SELECT trophies, matches, pace FROM versusPlayers WHERE userId = ?", userId)
        .value_or(Standing());
}

void Set(Database& database, const std::string& userId, const Standing& standing) {
    database.Run("INSERT OR REPLACE INTO versusPlayers (userId, trophies, matches, pace) VALUES (?, ?, ?, ?)",
                 userId, standing.trophies, standing.matches, standing.pace);
    // The lists see only the board, so trophies written to the table alone would not show there.
    Board(database, boardId).SetTime(userId, TimeOf(standing.trophies), std::nullopt);
}

std::vector<Row> ListTop(Database& database, int tier) {
    const auto next = static_cast<size_t>(std::max(tier, 0));
    // Tiers count from 1 and Floors() from 0, so Floors()[tier] is where the next league begins,
    // and one trophy less is the most that this one can hold.
    return List(database, tier, {TimeOf(next < Floors().size() ? Floors()[next] - 1 : mostTrophies), ""});
}

std::vector<Row> ListAround(Database& database, int tier, int trophies, const std::string& userId) {
    return List(database, tier, {TimeOf(trophies), userId});
}

}  // namespace BackEnd::Leagues
