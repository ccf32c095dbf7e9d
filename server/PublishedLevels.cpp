/*
 * Looks up, lists, checks and deletes the levels that players have published. A listing first
 * selects one page of ids and then loads each level with the query of a single lookup, so both
 * fill the same fields, the asking player's own progress and rating included. Deleting a player's
 * levels goes through the removal of a single one, which also clears its boards.
 */
#include "server/PublishedLevels.h"

#include "engine/data/PerEnumerator.h"
#include "game/economy/BikePart.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/RunRules.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"
#include "server/Page.h"

#include <algorithm>

namespace BackEnd::PublishedLevels {

using namespace ZarvoNet;

namespace {

using enum PublishedLevel::Order;
// Goes into ORDER BY as it stands. The factor 1.0 avoids integer division: 3 likes of 4 votes give
// 0.75, not 0. A level without votes has a NULL rating, which SQLite sorts first when ascending
// and last when descending.
constexpr Engine::PerEnumerator<PublishedLevel::Order, std::string_view> sqlOrders{
    {None, "uploaded DESC"},
    {NameAsc, "name"},
    {NameDesc, "name DESC"},
    {UploadedAsc, "uploaded"},
    {UploadedDesc, "uploaded DESC"},
    {RatingAsc, "1.0 * likes / votes, uploaded DESC"},
    {RatingDesc, "1.0 * likes / votes DESC, uploaded DESC"},
    {AttemptsAsc, "attempts"},
    {AttemptsDesc, "attempts DESC"},
};

// Says nothing in the log: that is bounded for what is refused.
bool IsRidden(const Replay& run, const RunRules& rules) {
    try {
        rules.RequireRidden(run);
        return true;
    } catch (const Engine::FormatError&) {
        return false;
    }
}

}  // namespace

// The left joins keep a level whose creator, ratings or player's record is missing; those columns
// are NULL then.
std::optional<PublishedLevel> Find(Call& call, const std::string& id) {
    return call.database.Find<PublishedLevel>(
        "SELECT levels.id, name, creatorId, username AS creatorName, uploaded, laps, targetBikeTier, "
        "environment, environmentVariation, "
        "EXISTS (SELECT 1 FROM packs WHERE levelId = levels.id) AS isImmortalized, "
        "1.0 * likes / votes AS ratingRatio, votes AS ratingVotes, levels.attempts AS globalAttempts, "
        "progress, mine.attempts AS playerAttempts, isFavorite, isLiked "
        "FROM levels LEFT JOIN users ON users.id = creatorId "
        "LEFT JOIN levelRatings ON levelRatings.levelId = levels.id "
        "LEFT JOIN levelPlayers AS mine ON mine.levelId = levels.id AND mine.userId = ?1 "
        "LEFT JOIN ratings ON ratings.levelId = levels.id AND ratings.userId = ?1 WHERE levels.id = ?2",
        call.userId, id);
}

void Add(Call& call, const std::vector<std::string>& ids, std::vector<PublishedLevel>& levels) {
    // Keeps the order of the ids and skips those without a level.
    for (const std::string& id : ids)
        if (auto level = Find(call, id)) levels.push_back(std::move(*level));
}

// The condition becomes part of the SQL text, so it must be fixed text and not a client's. It may
// use userId as ?1, and an OR in it needs parentheses, or it would bypass the test of creatorId.
void List(Call& call, std::string_view condition, const std::string& userId,
          const GetPublishedLevels::Request& request, GetPublishedLevels::Response& answer) {
    if (static_cast<size_t>(request.order) >= sqlOrders.size())
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The order is unknown");
    const Page page(request.cursor, request.pageSize);
    auto ids = call.database.Select<std::string>(
        "SELECT id FROM levels LEFT JOIN levelRatings ON levelId = id WHERE creatorId <> '' AND " +
            std::string(condition) + " ORDER BY " + std::string(sqlOrders[request.order]) +
            ", id LIMIT ?2 OFFSET ?3",
        userId, page.limit(), page.first);
    // Has to come before the levels are loaded: of 21 ids read for a first page of 20, the last is
    // dropped and the cursor becomes "20".
    answer.cursor = page.Cut(ids);
    Add(call, ids, answer.levels);
}

std::string PackOf(const std::string& category) {
    return "featured/" + category;
}

// Returns the laps of the last file, or 0 without files. Each run in a level must be finished and
// keep the rules of its track.
int CheckFile(Storage&, const UploadRequest&, const std::vector<ZNFile>& files) {
    int laps = 0;
    for (const ZNFile& file : files) {
        try {
            const LevelData level = LevelDataFormat::Read(nullptr, file.data);
            const RunRules rules(level);
            laps = level.trackData.laps;
            for (size_t i = 0; i < level.replays.size(); ++i)
                if (const Replay& run = *level.replays[i]; !run.header.didFinish || !IsRidden(run, rules))
                    throw Engine::FormatError("Run " + std::to_string(i + 1) + " does not fit the track");
        } catch (const std::runtime_error& error) {
            throw Refusal(ResponseStatus::WRONG_PARAMETERS, error.what());
        }
    }
    return laps;
}

void CheckTier(int targetBikeTier) {
    if (targetBikeTier < 0 || targetBikeTier > BikePart::maxTier)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There are no such bikes");
}

// Leaves the level itself, its ratings and its attempts in place.
void ClearBoards(Call& call, const std::string& id) {
    for (const std::string& board : Board::ListOfLevel(call.database, id))
        Board(call.database, board).Clear();
    call.database.Run("DELETE FROM ladderRuns WHERE levelId = ?", id);
}

// Does not look at packs, so callers have to decide whether a level in one may go.
void Remove(Call& call, const std::string& id) {
    call.database.Run("DELETE FROM levels WHERE id = ?", id);
    for (const char* table : {"levelPlayers", "attemptCounters", "ratings", "levelRatings"})
        call.database.Run("DELETE FROM " + std::string(table) + " WHERE levelId = ?", id);
    ClearBoards(call, id);
}

void RemoveOwn(Call& call) {
    // Levels in a pack stay. A NULL levelId in packs would make NOT IN match nothing, and no level
    // would be removed.
    for (const std::string& id : call.database.Select<std::string>(
             "SELECT id FROM levels WHERE creatorId = ? AND id NOT IN (SELECT levelId FROM packs)",
             call.userId))
        Remove(call, id);
}

}  // namespace BackEnd::PublishedLevels
