/*
 * Answers requests about ratings, favorites, builders, featured tracks and changes to published
 * ones. AddCommunityOperations binds each request type to its handler and says who may send it;
 * the handlers keep no state and work through the Call. In the paged lists, Page supplies LIMIT
 * and OFFSET for the query, and Cut then gives the cursor for the answer.
 */
#include "game/backend/api/Community.h"

#include "game/backend/GlobalSettings.h"
#include "server/Operations.h"
#include "server/Page.h"
#include "server/PublishedLevels.h"

namespace BackEnd {
namespace {

using namespace ZarvoNet;
using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

// --- What players think

void Rate(Call& call, const RateLevel::Request& request, RateLevel::Response&) {
    const auto creator =
        call.database.Find<std::string>("SELECT creatorId FROM levels WHERE id = ?", request.levelId);
    // A creator that is NULL is read as an empty text, so levels without one are refused like
    // unknown ones.
    if (!creator || creator->empty()) throw Refusal(ResponseStatus::FAILED, "There is no such track");
    if (*creator == call.userId) throw Refusal(ResponseStatus::FAILED, "Your tracks are rated by others");
    // Deleting first leaves one rating for each player and track: whoever changes his mind
    // replaces the old one.
    call.database.Run("DELETE FROM ratings WHERE userId = ? AND levelId = ?", call.userId, request.levelId);
    call.database.Run("INSERT INTO ratings (userId, levelId, isLiked) VALUES (?, ?, ?)", call.userId,
                      request.levelId, request.like);
}

void ListUnrated(Call& call, const GetUnratedPublishedLevels::Request& request,
                 GetUnratedPublishedLevels::Response& answer) {
    PublishedLevels::List(
        call,
        "creatorId <> ?1 AND NOT EXISTS (SELECT 1 FROM ratings WHERE userId = ?1 AND levelId = levels.id)",
        call.userId, request, answer);
}

void ListFavorites(Call& call, const GetFavoriteLevels::Request& request,
                   GetFavoriteLevels::Response& answer) {
    const Page page(request.cursor, request.pageSize, 500);
    answer.levelIds = call.database.Select<std::string>(
        "SELECT levelId FROM levelPlayers WHERE userId = ? AND isFavorite ORDER BY levelId LIMIT ? OFFSET ?",
        call.userId, page.limit(), page.first);
    answer.cursor = page.Cut(answer.levelIds);
}

void ListBuilders(Call& call, const GetBuilders::Request& request, GetBuilders::Response& answer) {
    const Page page(request.cursor, request.pageSize);
    // The LEFT JOIN keeps tracks that nobody has rated: a builder with one track of 3 likes and
    // one without ratings gets rating 3 and levels 2. Without ifnull, a builder with no ratings at
    // all would have NULL. The count is right only while levelRatings has at most one row for each
    // level. The creatorId at the end settles ties, so that pages do not overlap.
    answer.builders = call.database.Select<GetBuilders::Builder>(
        "SELECT username AS name, creatorId AS userId, ifnull(sum(likes), 0) AS rating, count(*) AS levels "
        "FROM levels JOIN users ON users.id = creatorId LEFT JOIN levelRatings ON levelId = levels.id "
        "GROUP BY creatorId ORDER BY rating DESC, count(*) DESC, creatorId LIMIT ? OFFSET ?",
        page.limit(), page.first);
    answer.cursor = page.Cut(answer.builders);
}

// --- What others have chosen or need

void ListFeatured(Call& call, const GetFeaturedLevels::Request& request,
                  GetFeaturedLevels::Response& answer) {
    const Page page(request.cursor, request.pageSize);
    auto ids = call.database.Select<std::string>(
        "SELECT levelId FROM packs WHERE packId = ? ORDER BY position LIMIT ? OFFSET ?",
        PublishedLevels::PackOf(request.category), page.limit(), page.first);
    // Add gets the ids as Cut leaves them, so Cut must come first.
    answer.cursor = page.Cut(ids);
    PublishedLevels::Add(call, ids, answer.levels);
}

void ListForTools(Call& call, const API::ListLevels::Request& request, API::ListLevels::Response& answer) {
    constexpr int mostLevels = 1000;
    if (request.filter.size() > 100)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The filter is too long");
    // With instr, unlike LIKE, a % or _ in the filter is an ordinary character. When usedBy is
    // false, NOT ? is true and the condition on packs falls away. The aliases must match fields of
    // the record, as each column is stored by its name.
    answer.levels = call.database.Select<API::ListLevels::Response::Level>(
        "SELECT levels.id, name, username AS designer, environment, uploaded FROM levels "
        "LEFT JOIN users ON users.id = creatorId WHERE instr(lower(name), lower(?)) > 0 "
        "AND (NOT ? OR EXISTS (SELECT 1 FROM packs WHERE levelId = levels.id)) ORDER BY levels.id LIMIT ?",
        request.filter, request.usedBy, mostLevels);
    for (auto& level : answer.levels) {
        level.game = GlobalSettings::game;
        level.blob.blobKey = level.id;
        level.filename = level.id + ".data.qrux";
    }
}

void UpdatePublished(Call& call, const UpdatePublishedLevel::Request& request, int laps,
                     UpdatePublishedLevel::Response& answer) {
    const std::string& id = request.customLevelId;
    const auto level = PublishedLevels::Find(call, id);
    if (!level) throw Refusal(ResponseStatus::FAILED, "There is no such track");
    if (level->creatorId != call.userId)
        throw Refusal(ResponseStatus::BELONGS_TO_OTHER_USER, "This track belongs to another player");
    if (level->isImmortalized) throw Refusal(ResponseStatus::USER_MESSAGE, "The game itself uses this track");
    PublishedLevels::CheckDescription(request);
    // The first request ends here with nothing changed. The second one passes through all the
    // checks above again, since the track may have changed in between.
    if (!request.uploaded) return call.AskForFiles(answer);
    answer.levelId = id;
    // Bound as Bytes because SQLite never takes a text and a blob for equal, even with the same
    // content.
    const Bytes file{call.File("level")};
    // Must run before the UPDATE: afterwards the stored file would equal the new one, and the
    // boards would never be cleared. A new name or environment with the same file keeps them.
    if (!call.database.Find<int>("SELECT 1 FROM levels WHERE id = ? AND file = ?", id, file))
        PublishedLevels::ClearBoards(call, id);
    call.database.Run(
        "UPDATE levels SET name = ?, laps = ?, environment = ?, environmentVariation = ?, file = ? "
        "WHERE id = ?",
        request.name, laps, request.environment, request.environmentVariation, file, id);
}

}  // namespace

// The handlers that use userId are registered for Players, as it is empty when nobody is signed
// in.
void AddCommunityOperations(Operations& operations) {
    operations.Change<RateLevel>(For::Players, Rate);
    operations.Read<GetUnratedPublishedLevels>(For::Players, ListUnrated);
    operations.Read<GetFavoriteLevels>(For::Players, ListFavorites);
    operations.Read<GetBuilders>(For::Everybody, ListBuilders);
    operations.Read<GetFeaturedLevels>(For::Everybody, ListFeatured);
    operations.Read<API::ListLevels>(For::Everybody, ListForTools);
    operations.Change<UpdatePublishedLevel>(For::Players, UpdatePublished, PublishedLevels::CheckFile);
}

}  // namespace BackEnd
