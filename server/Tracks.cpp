/*
 * Keeps drafts, published tracks, packs and players' progress in the database and answers the
 * requests about them. Uploads come in two steps: a request without its file is checked and
 * answered by AskForFiles, then it comes again with uploaded set and is stored. Drafts carry a
 * list of version names, by which FindPlace tells a newer version from an outdated or a diverging
 * one. Since answers can get lost, many handlers expect the same request twice and make the second
 * one harmless. AddShippedLevels fills in the game's own tracks and the zones, which share the
 * tables with those of players.
 */
#include "game/backend/api/Tracks.h"

#include "engine/core/Files.h"
#include "game/levels/DraftVersions.h"
#include "game/levels/LevelMeta.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/PublishedLevels.h"
#include "server/Secrets.h"

#include <algorithm>

namespace BackEnd {
namespace {

using namespace ZarvoNet;
using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

constexpr int64_t maximumPublished = 10;
constexpr int64_t maximumDrafts = 500;
// 200 * 1024 * 1024 = 209715200 bytes, measured over the stored files.
constexpr int64_t mostBytesOfDrafts = 200 << 20;  // all of a player's
constexpr size_t maximumIds = 2000;               // in one request
constexpr size_t longestName = 60;                // of a draft, in characters

int64_t CountPublished(Call& call, const std::string& userId) {
    return *call.database.Find<int64_t>("SELECT count(*) FROM levels WHERE creatorId = ?", userId);
}

// Progress and favorites can arrive for a track that has been deleted, so their handlers ask here
// first.
bool IsKnown(Call& call, const std::string& levelId) {
    return call.database.Find<int>("SELECT 1 FROM levels WHERE id = ?", levelId).has_value();
}

std::vector<std::string> ListPack(Call& call, const std::string& packId) {
    return call.database.Select<std::string>("SELECT levelId FROM packs WHERE packId = ? ORDER BY position",
                                             packId);
}

// Refuses a draft that belongs to somebody else. False when nobody has one of that id.
bool CheckDraft(Call& call, const std::string& draftId) {
    const auto owner = call.database.Find<std::string>("SELECT userId FROM drafts WHERE id = ?", draftId);
    if (owner && *owner != call.userId)
        throw Refusal(ResponseStatus::BELONGS_TO_OTHER_USER, "This draft belongs to another player");
    return owner.has_value();
}

// --- Handlers of some length

struct StoredDraft {
    std::string id, name, environment;
    DraftVersions::Names versions;

    ENGINE_DESCRIBE(StoredDraft, (), id, name, environment, versions)
};

// Gives a draft that has at least one version name, whatever is stored. It does not look at the
// owner, so callers check that first or take the id from a query limited to the player.
std::optional<StoredDraft> FindDraft(Call& call, const std::string& id) {
    auto draft = call.database.Find<StoredDraft>(
        "SELECT id, name, environment, versions FROM drafts WHERE id = ?", id);
    if (draft && draft->versions.empty()) {  // it came before versions had names
        // The names are made from the id and the file, so they come out for the same stored draft
        // at each call. Nothing is written here; StoreDraft saves names with the next version.
        draft->versions = {id};
        DraftVersions::Add(draft->versions,
                           *call.database.Find<std::string>("SELECT file FROM drafts WHERE id = ?", id));
    }
    return draft;
}

// The drafts of which a device may have another version: the one of its id, then those that were one with it
// once, and what it has sent without hearing the answer.
std::vector<StoredDraft> FindRelated(Call& call, const UploadLevelDraft::Request& request,
                                     const DraftVersions::Names& versions) {
    std::vector<StoredDraft> drafts;
    for (const std::string& id : call.database.Select<std::string>(
             "SELECT id FROM drafts WHERE userId = ?1 AND (id = ?2 OR versions ->> 0 = ?3 OR "
             "id IN (SELECT draftId FROM draftCopies WHERE copyId = ?4)) ORDER BY id <> ?2",
             call.userId, request.draftId, versions.front(), request.copyId))
        drafts.push_back(*FindDraft(call, id));
    return drafts;
}

// The draft that a device sent last. Only older clients need it.
std::optional<std::string> FindCopy(Call& call, const std::string& copyId) {
    if (copyId.empty()) return {};
    return call.database.Find<std::string>(
        "SELECT id FROM drafts JOIN draftCopies ON draftId = id WHERE userId = ? AND copyId = ?", call.userId,
        copyId);
}

// Older clients name no versions. Time tells whether a device has seen what is here, and if it was the last
// to send something, nothing but the answer was lost. Devices keep whole seconds.
DraftVersions::Names GuessVersions(Call& call, const UploadLevelDraft::Request& request) {
    constexpr int64_t second = 1000;
    const auto copy = FindCopy(call, request.copyId);
    // True when the draft was changed after the device last synced and another copy is on record
    // for it. The extra second makes up for rounding: a draft modified at 5900 may be known to the
    // device as 5000, and 5900 > 6000 is false, so it does not count as changed.
    const bool isOther = call.database
                             .Find<int>(
                                 "SELECT 1 FROM drafts JOIN draftCopies ON draftId = id "
                                 "WHERE id = ? AND modified > ? AND ? NOT IN ('', copyId)",
                                 request.draftId, request.lastSynced + second, request.copyId)
                             .has_value();
    // If somebody else has changed the draft, its names must not be used: the upload would pass
    // for a successor and overwrite that change. The device's own last draft is taken instead, if
    // there is one.
    const auto last = request.draftId && !isOther ? request.draftId : copy;
    const auto draft = last ? FindDraft(call, *last) : std::nullopt;
    // The copyId as first name makes a repeated first upload start the same list again, so that
    // FindRelated can match it.
    DraftVersions::Names versions =
        draft ? draft->versions
              : DraftVersions::Names{request.copyId.empty() ? Secrets::NewText() : request.copyId};
    const std::string& file = call.File("draft");
    // A new name or environment makes a version just as a new file does. If nothing differs, the
    // list stays that of the stored draft, and FindPlace sees that there is nothing to store.
    if (!draft || !DraftVersions::IsNewest(versions, file) || draft->name != request.name ||
        draft->environment != request.environment)
        DraftVersions::Add(versions, file);
    return versions;
}

// As the player has called it, with a number if that is the name of another version.
std::string NameBeside(const std::vector<StoredDraft>& related, const std::string& id,
                       const std::string& name) {
    std::string free = name;
    // Holds free by reference, so each round of the loop tests the name just made.
    const auto isTaken = [&](const StoredDraft& other) { return other.id != id && other.name == free; };
    for (int number = 2; std::ranges::any_of(related, isTaken); ++number)
        free = name + ' ' + std::to_string(number);
    return free.size() <= longestName ? free : name;
}

// Decides as which draft a version is kept. False when the server has it already, or one that was made from
// it, as when a device was away.
bool FindPlace(Call& call, const UploadLevelDraft::Request& request, bool isKnown,
               UploadLevelDraft::Response& answer) {
    answer.versions = request.versions.empty() ? GuessVersions(call, request) : request.versions;
    const auto related = FindRelated(call, request, answer.versions);
    for (const StoredDraft& draft : related) {
        // Leads(a, b) is used here in the sense that b is a or was made from it, so the argument
        // order decides between "we have something newer" and, further down, "this is newer than
        // ours".
        if (!DraftVersions::Leads(answer.versions, draft.versions)) continue;
        // Older clients would take what they have for the newest one.
        if (request.versions.empty() && !DraftVersions::IsNewest(draft.versions, call.File("draft")))
            continue;
        // The device gets id, name and versions of the stored draft, not its own, so that it can
        // tell that it is behind.
        answer.draftId = draft.id;
        answer.name = draft.name;
        answer.versions = draft.versions;
        return false;
    }
    const auto before = std::ranges::find_if(related, [&](const StoredDraft& draft) {
        return DraftVersions::Leads(draft.versions, answer.versions);
    });
    // An id that nobody has comes from a device whose draft was deleted elsewhere or is older than the
    // database, or from another server. It stays, else every upload would make another draft.
    if (before != related.end())
        answer.draftId = before->id;
    else
        answer.draftId = request.draftId && !isKnown ? *request.draftId : Secrets::NewText();
    // Only an update of the draft that was asked for may take the name as it is, which is how a
    // draft gets renamed. Anything that lands elsewhere must be told apart from its relatives.
    answer.name = isKnown && answer.draftId == request.draftId
                      ? request.name
                      : NameBeside(related, answer.draftId, request.name);
    return true;
}

// Runs twice for an upload. The checks come before AskForFiles, so a request that must fail does
// so before its file is sent; the file is read only in the second run.
void StoreDraft(Call& call, const UploadLevelDraft::Request& request, UploadLevelDraft::Response& answer) {
    Call::CheckName(request.name, longestName);
    Call::CheckText(request.environment, "The environment");
    Call::CheckCount(request.versions.size(), "versions", maximumIds);
    for (const std::string& version : request.versions) Call::CheckText(version, "A version's name");
    if (request.draftId && !Call::IsPlain(*request.draftId))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The id is none of ours");
    // Throws if the draft is somebody else's. So a known id that goes on to FindPlace is the
    // caller's own.
    const bool isKnown = request.draftId && CheckDraft(call, *request.draftId);
    if (!request.uploaded) return call.AskForFiles(answer);
    const std::string& file = call.File("draft");
    if (!FindPlace(call, request, isKnown, answer)) return;

    // Remembers which copy sent this draft. FindRelated and FindCopy use it to recognise the
    // device when it never heard the answer and so does not know the draft's id.
    if (!request.copyId.empty()) {
        Call::CheckText(request.copyId, "The copy's id");
        call.database.Run("INSERT OR REPLACE INTO draftCopies (draftId, copyId) VALUES (?, ?)",
                          answer.draftId, request.copyId);
    }
    // Clocks of devices may show anything.
    const auto timeOf = [&](int64_t time) { return time > 0 && time < call.now ? time : call.now; };
    // On conflict created and userId are left out on purpose of the update: a draft keeps its
    // first date and its owner through all versions.
    call.database.Run(
        "INSERT INTO drafts (id, userId, name, created, modified, environment, targetBikeTier, file, edited, "
        "versions) VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, ?10) ON CONFLICT DO UPDATE SET "
        "name = excluded.name, modified = excluded.modified, environment = excluded.environment, "
        "targetBikeTier = excluded.targetBikeTier, file = excluded.file, edited = excluded.edited, "
        "versions = excluded.versions",
        answer.draftId, call.userId, answer.name, timeOf(request.created), call.now, request.environment,
        request.targetBikeTier, Bytes{file}, timeOf(request.edited),
        Engine::Json::Write(answer.versions, Engine::Json::Dialect::Wire));
    // Counted after the insert, so the new file is included and the one it replaced is not.
    // Exactly 500 drafts are allowed, the 501st is refused. In SQLite total() gives 0 where sum()
    // would give NULL.
    const auto [count, bytes] = *call.database.Find<int64_t, int64_t>(
        "SELECT count(*), total(length(file)) FROM drafts WHERE userId = ?", call.userId);
    if (count > maximumDrafts || bytes > mostBytesOfDrafts)
        throw Refusal(ResponseStatus::USER_MESSAGE, "You have too many drafts");
}

// The order of steps carries the rules. A repeated upload is recognised before the limit is
// checked, else the answer to somebody's tenth track, once lost, would turn into a refusal. The
// limit is checked before AskForFiles, so that nobody sends a file in vain, and again when the
// file arrives. The allowance is taken only for a track that is really added.
void Publish(Call& call, const PublishLevel::Request& request, int laps, PublishLevel::Response& answer) {
    PublishedLevels::CheckDescription(request);
    if (request.uploaded) {
        // The same track once more: its creator never got the answer.
        const auto same = call.database.Find<std::string>(
            "SELECT id FROM levels WHERE creatorId = ? AND name = ? AND file = ?", call.userId, request.name,
            Bytes{call.File("level")});
        if (same) {
            answer.levelId = *same;
            return;
        }
    }
    if (CountPublished(call, call.userId) >= maximumPublished)
        throw Refusal(ResponseStatus::USER_MESSAGE, "You have published as many tracks as you may");
    if (!request.uploaded) return call.AskForFiles(answer);

    answer.levelId = Secrets::NewText();
    call.TakeFrom(call.allowances.tracks, 1);
    call.database.Run(
        "INSERT INTO levels (id, name, creatorId, uploaded, laps, targetBikeTier, environment, "
        "environmentVariation, file) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
        answer.levelId, request.name, call.userId, call.now, laps, request.targetBikeTier,
        request.environment, request.environmentVariation, Bytes{call.File("level")});
}

// A track that is gone counts as deleted, so a repeated request succeeds. An immortalized one
// stays, and the answer says so instead of an error.
void DeletePublished(Call& call, const DeletePublishedLevel::Request& request,
                     DeletePublishedLevel::Response& answer) {
    const auto level = PublishedLevels::Find(call, request.levelId);
    if (!level) return;  // the answer to the first request was lost
    if (level->creatorId != call.userId && call.level == Authentication::User)
        throw Refusal(ResponseStatus::BELONGS_TO_OTHER_USER, "This track belongs to another player");
    answer.isImmortalized = level->isImmortalized;
    if (level->isImmortalized) return;
    // Gives back what Publish took. The allowance belongs to the caller, so a moderator who
    // deletes another's track gets nothing back.
    if (level->creatorId == call.userId) call.TakeFrom(call.allowances.tracks, -1);
    PublishedLevels::Remove(call, request.levelId);
}

// Builds the new list in memory and then writes the whole pack anew. It starts from levelIds if
// they are given, else from the present list, appends the additions and skips the removals, which
// win over additions. From a, b with c added and a removed comes b at 0 and c at 1.
void UpdatePack(Call& call, const UpdateLevelPack::Request& request, UpdateLevelPack::Response& answer) {
    Call::CheckText(request.packId, "The pack's id");
    // Must be read before the DELETE below, which empties the pack.
    std::vector<std::string> ids = request.levelIds ? *request.levelIds : ListPack(call, request.packId);
    if (request.addLevelIds) ids.insert(ids.end(), request.addLevelIds->begin(), request.addLevelIds->end());
    Call::CheckCount(ids.size(), "tracks", maximumIds);
    call.database.Run("DELETE FROM packs WHERE packId = ?", request.packId);
    for (int position = 0; const std::string& id : ids) {
        Call::CheckText(id, "A track's id");
        const auto& removed = request.removeLevelIds;
        // OR IGNORE passes over a row that would break a unique key. Its position is used up all
        // the same; ListPack only sorts by position, so gaps do no harm.
        if (!removed || std::ranges::find(*removed, id) == removed->end())
            call.database.Run("INSERT OR IGNORE INTO packs (packId, levelId, position) VALUES (?, ?, ?)",
                              request.packId, id, position++);
    }
    // Read back from the table, so the answer shows what was kept rather than what was asked for.
    answer.levelIds = ListPack(call, request.packId);
    answer.message = "The pack has " + std::to_string(answer.levelIds.size()) + " tracks";
}

void ListDrafts(Call& call, const GetLevelDrafts::Request&, GetLevelDrafts::Response& answer) {
    // The division drops the milliseconds, as devices keep whole seconds: drafts created at 5200
    // and 5900 count as equally old, and modified decides between them.
    answer.drafts = call.database.Select<GetLevelDrafts::Draft>(
        "SELECT id, name, created, modified, edited, environment, targetBikeTier, versions FROM drafts "
        "WHERE userId = ? ORDER BY created / 1000, modified",
        call.userId);
}

std::string GiveDraft(Call& call, const DownloadLevelDraft::Request& request) {
    if (!CheckDraft(call, request.draftId)) throw Refusal(ResponseStatus::FAILED, "There is no such draft");
    return *call.database.Find<std::string>("SELECT file FROM drafts WHERE id = ?", request.draftId);
}

// Deletes only if the device knew the stored version. Otherwise the draft stays and no error is
// raised, and the device finds it in its next list. A client that sends no versions deletes
// without this check. A missing draft is no error either.
void DeleteDraft(Call& call, const DeleteLevelDraft::Request& request, DeleteLevelDraft::Response&) {
    CheckDraft(call, request.draftId);
    const auto draft = FindDraft(call, request.draftId);
    // Another device may have changed it since.
    if (draft && !request.versions.empty() && !DraftVersions::Leads(draft->versions, request.versions))
        return;
    call.database.Run("DELETE FROM drafts WHERE id = ?", request.draftId);
}

// A taken name is a question to the player, no rule: he may publish his track all the same.
void CheckName(Call& call, const GetIsPublishedLevelNameAvailable::Request& request,
               GetIsPublishedLevelNameAvailable::Response& answer) {
    answer.available = !request.levelName.empty() &&
                       !call.database.Find<int>("SELECT 1 FROM levels WHERE name = ?", request.levelName);
}

// The second argument is a condition in SQL; TRUE lets every track through. ListFromUser uses the
// same function with a condition on the creator, whose id stands for ?1.
void ListAll(Call& call, const GetPublishedLevels::Request& request, GetPublishedLevels::Response& answer) {
    PublishedLevels::List(call, "TRUE", "", request, answer);
}

void ListFromUser(Call& call, const GetPublishedLevelsFromUser::Request& request,
                  GetPublishedLevelsFromUser::Response& answer) {
    // Without a userId the caller sees his own tracks. The slots are counted for the same user as
    // the list, not for the caller.
    const std::string userId = request.userId.value_or(call.userId);
    PublishedLevels::List(call, "creatorId = ?1", userId, {request.order, request.pageSize, request.cursor},
                          answer);
    answer.usedSlots = CountPublished(call, userId);
    answer.maxSlots = maximumPublished;
}

// Each id that was asked for ends up in levels or in missingLevels, so the client can tell a
// deleted track from one left out.
void ListFromIds(Call& call, const GetPublishedLevelsFromIds::Request& request,
                 GetPublishedLevelsFromIds::Response& answer) {
    Call::CheckCount(request.levelIds.size(), "tracks", maximumIds);
    for (const std::string& id : request.levelIds) {
        if (auto level = PublishedLevels::Find(call, id))
            answer.levels[id] = std::move(*level);
        else
            answer.missingLevels.push_back(id);
    }
}

// The id is absent when there was nothing to choose from. A pack may also name a track that is not
// in the table, as UpdatePack does not check that; both cases are refused alike.
void GiveRandom(Call& call, const std::optional<std::string>& id, GetRandomPublishedLevel::Response& answer) {
    const auto level = id ? PublishedLevels::Find(call, *id) : std::nullopt;
    if (!level) throw Refusal(ResponseStatus::FAILED, "There is no such track");
    answer.level = *level;
}

void GiveRandomLevel(Call& call, const GetRandomPublishedLevel::Request&,
                     GetRandomPublishedLevel::Response& answer) {
    GiveRandom(
        call,
        call.database.Find<std::string>("SELECT id FROM levels WHERE creatorId <> '' ORDER BY random()"),
        answer);
}

void GiveRandomOfPack(Call& call, const GetRandomLevelFromPack::Request& request,
                      GetRandomLevelFromPack::Response& answer) {
    // The comparison is 0 for every track but the last one played, and 0 sorts first. So that
    // track comes again only if the pack has no other; among the rest chance decides.
    GiveRandom(call,
               call.database.Find<std::string>(
                   "SELECT levelId FROM packs WHERE packId = ? ORDER BY levelId = ?, random()",
                   request.packId, request.lastTrackId),
               answer);
}

std::string GiveLevel(Call& call, const DownloadLevel::Request& request) {
    const auto file = call.FindLevelFile(request.levelId);
    if (!file) throw Refusal(ResponseStatus::FAILED, "There is no such track");
    return *file;
}

// The insert names no progress and the update touches isFavorite alone, so medals and attempts
// stay as they are. Removing the mark from a deleted track succeeds, else the client could never
// get rid of it.
void MarkFavorite(Call& call, const MarkFavoriteLevel::Request& request, MarkFavoriteLevel::Response&) {
    if (!IsKnown(call, request.levelId)) {
        if (request.isFavorite) throw Refusal(ResponseStatus::FAILED, "There is no such track");
        return;  // its creator has deleted it
    }
    call.database.Run(
        "INSERT INTO levelPlayers (userId, levelId, isFavorite) VALUES (?, ?, ?) "
        "ON CONFLICT DO UPDATE SET isFavorite = excluded.isFavorite",
        call.userId, request.levelId, request.isFavorite);
}

// How many attempts are new. Those of an update whose answer was lost come again.
int64_t FindNewAttempts(Call& call, const UpdateLevelProgress::Request& request) {
    const int64_t claimed = request.attemptsSinceLastUpdate.value_or(0);
    const int64_t all = request.allAttempts.value_or(0);
    constexpr int64_t most = 1'000'000;
    if (claimed < 0 || claimed > most || all < 0 || all > most)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The number of attempts cannot be right");
    if (!request.counter) return claimed;
    Call::CheckText(*request.counter, "A counter's name");
    // For a counter not seen before, the total before this update is worked out: 13 in all with 3
    // claimed makes 10, so exactly the claimed 3 count.
    const int64_t known =
        call.database
            .Find<int64_t>(
                "SELECT attempts FROM attemptCounters WHERE levelId = ? AND userId = ? AND name = ?",
                request.levelId, call.userId, *request.counter)
            .value_or(all - claimed);
    // The larger number is kept, so that an old request which arrives late neither sets the
    // counter back nor makes attempts count twice. In that case all - known is negative, and the
    // result is 0.
    call.database.Run(
        "INSERT OR REPLACE INTO attemptCounters (levelId, userId, name, attempts) VALUES (?, ?, ?, ?)",
        request.levelId, call.userId, *request.counter, std::max(all, known));
    return std::max<int64_t>(all - known, 0);
}

// The track must be checked first: FindNewAttempts writes a counter, which would be left behind
// for a track that is gone. The player's own row takes all new attempts, the track's total at most
// 10000 of each request.
void UpdateProgress(Call& call, const UpdateLevelProgress::Request& request, UpdateLevelProgress::Response&) {
    if (!IsKnown(call, request.levelId)) return;  // its creator has deleted it
    const int64_t attempts = FindNewAttempts(call, request);
    // A medal is never lost, in whatever order requests arrive.
    call.database.Run(
        "INSERT INTO levelPlayers (userId, levelId, progress, attempts) VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET progress = max(progress, excluded.progress), "
        "attempts = attempts + excluded.attempts",
        call.userId, request.levelId, request.progress.value_or(LevelProgress::None), attempts);
    // No more than somebody makes in weeks without a connection, whatever a client claims.
    call.database.Run("UPDATE levels SET attempts = attempts + min(?, 10000) WHERE id = ?", attempts,
                      request.levelId);
}

void GivePack(Call& call, const GetLevelPack::Request& request, GetLevelPack::Response& answer) {
    answer.levelIds = ListPack(call, request.packId);
    // The game falls back on its own list only when it gets none.
    if (answer.levelIds.empty()) throw Refusal(ResponseStatus::FAILED, "There is no such pack");
}

// Adds one track to the end of the category's pack. As levelIds is left unset, UpdatePack keeps
// the present list; a track that is in it already keeps its earlier place. UpdatePack's own answer
// is dropped.
void Feature(Call& call, const AddFeaturedLevel::Request& request, AddFeaturedLevel::Response&) {
    UpdateLevelPack::Response pack;
    UpdatePack(call,
               {.packId = PublishedLevels::PackOf(request.category), .addLevelIds = {{request.levelId}}},
               pack);
}

// The career's zones are packs, too. Those that there are may have been changed by moderators.
void AddZones(Database& database) {
    const auto zones = Engine::Json::Read<Engine::OrderedMap<std::string, std::vector<std::string>>>(
        Engine::ReadFile(GameData::File("zones.json")));
    for (const auto& [zone, tracks] : zones) {
        // One row is enough to leave the whole zone alone, so later changes to zones.json reach
        // only zones that have no rows.
        if (database.Find<int>("SELECT 1 FROM packs WHERE packId = ?", zone)) continue;
        for (int position = 0; const std::string& id : tracks)
            database.Run("INSERT INTO packs (packId, levelId, position) VALUES (?, ?, ?)", zone, id,
                         position++);
    }
}

}  // namespace

// Brings the table in line with GameData::Levels() and can be run again at will. Tracks that are
// no longer shipped go first, together with their places in packs; then the rest is inserted or
// updated, and the zones come last.
void AddShippedLevels(Storage& storage) {
    storage.Change([](Database& database) {
        const auto& shipped = GameData::Levels();
        for (const std::string& id :
             database.Select<std::string>("SELECT id FROM levels WHERE creatorId = ''"))
            if (std::ranges::find(shipped, id) == shipped.end()) {
                database.Run("DELETE FROM levels WHERE id = ?", id);
                database.Run("DELETE FROM packs WHERE levelId = ?", id);
            }
        for (const std::string& id : shipped) {
            const auto meta = Engine::Json::Read<LevelMeta>(
                Engine::ReadFile(GameData::File("Levels/Meta/" + id + ".meta.qrux")));
            // An update refreshes only what the meta file tells. Other columns, such as the
            // attempts counted so far, keep their values.
            database.Run(
                "INSERT INTO levels (id, name, creatorId, uploaded, laps, targetBikeTier, environment, "
                "environmentVariation, file) VALUES (?, ?, '', 0, ?, ?, ?, ?, x'') "
                "ON CONFLICT DO UPDATE SET name = excluded.name, laps = excluded.laps, "
                "targetBikeTier = excluded.targetBikeTier, environment = excluded.environment, "
                "environmentVariation = excluded.environmentVariation",
                id, meta.name, meta.laps, meta.targetBikeTier, Engine::NameOf(meta.environment),
                meta.environmentVariation);
        }
        AddZones(database);
    });
}

// What is registered with Change writes to the database. Published tracks and packs can be read by
// everybody, drafts and progress need a player, and packs are changed by moderators. PublishLevel
// is the one operation here with a further function, CheckFile, and its handler takes laps beside
// the request.
void AddTrackOperations(Operations& operations) {
    operations.Read<GetLevelDrafts>(For::Players, ListDrafts);
    operations.Change<UploadLevelDraft>(For::Players, StoreDraft);
    operations.Read<DownloadLevelDraft>(For::Players, GiveDraft);
    operations.Change<DeleteLevelDraft>(For::Players, DeleteDraft);

    operations.Change<PublishLevel>(For::Players, Publish, PublishedLevels::CheckFile);
    operations.Change<DeletePublishedLevel>(For::Players, DeletePublished);
    operations.Read<GetIsPublishedLevelNameAvailable>(For::Players, CheckName);
    operations.Read<GetPublishedLevels>(For::Everybody, ListAll);
    operations.Read<GetPublishedLevelsFromUser>(For::Players, ListFromUser);
    operations.Read<GetPublishedLevelsFromIds>(For::Everybody, ListFromIds);
    operations.Read<GetRandomPublishedLevel>(For::Everybody, GiveRandomLevel);
    operations.Read<DownloadLevel>(For::Everybody, GiveLevel);
    operations.Change<MarkFavoriteLevel>(For::Players, MarkFavorite);
    operations.Change<UpdateLevelProgress>(For::Players, UpdateProgress);

    operations.Read<GetLevelPack>(For::Everybody, GivePack);
    operations.Read<GetRandomLevelFromPack>(For::Everybody, GiveRandomOfPack);
    operations.Change<UpdateLevelPack>(For::Moderators, UpdatePack);
    operations.Change<AddFeaturedLevel>(For::Moderators, Feature);
}

}  // namespace BackEnd
