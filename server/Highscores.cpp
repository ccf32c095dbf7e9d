/*
 * Takes players' times for the boards, and gives out boards, ranks and the runs of opponents. A
 * new time goes through TakeRun, which reads the upload, then StoreScore, which has CheckBoards
 * examine the ids, writes the times and renews an event's sums. A board's id says what it is for,
 * and ReadName and LevelOf take it apart. The reading operations look boards up by the id as it
 * was sent.
 */
#include "game/backend/api/Highscores.h"

#include "game/backend/api/Unsent.h"
#include "server/Board.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/UploadedRun.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace BackEnd {
namespace {

using namespace ZarvoNet;
using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

constexpr double longestTime = 900;    // in seconds
constexpr size_t maximumBoards = 200;  // in one request

// Nations as "SE", regions as "SE|AB".
std::set<std::string, std::less<>> ReadPlaces() {
    std::set<std::string, std::less<>> places;
    for (const auto& cells : GameData::ReadTable("Nations.csv", 3)) places.insert(cells[0]);
    for (const auto& cells : GameData::ReadTable("Regions.csv", 4)) places.insert(cells[0] + "|" + cells[1]);
    return places;
}

// The event in the first part of a board's id, "event12".
std::optional<RaceEvent> FindEvent(Call& call, std::string_view part) {
    constexpr std::string_view start = "event";
    if (!part.starts_with(start)) return {};
    int64_t id = 0;
    // The number must reach to the end of the part, so "event12x" names no event.
    const auto end = std::from_chars(part.data() + start.size(), part.data() + part.size(), id).ptr;
    return end == part.data() + part.size() ? Calendar::Find(id, call.now) : std::nullopt;
}

// A board's id is [slow|]LEVEL[|NATION[|REGION]] or eventNUMBER|LEVEL[|NATION[|REGION]].
struct BoardName {
    std::optional<RaceEvent> event;
    std::string_view level;
    std::string_view place;  // "SE" or "SE|AB"; empty for the world
};

// "event12|L7|SE|AB" gives the event 12, the level "L7" and the place "SE|AB"; "slow|L7" gives
// "L7" and the world. If there is no event 12, "event12" itself is left as the level, and
// CheckBoards then looks for a track of that name.
BoardName ReadName(Call& call, std::string_view id) {
    const auto takePart = [&id] {
        const std::string_view part = id.substr(0, id.find('|'));
        // Behind the last part there is no bar to remove.
        id.remove_prefix(std::min(part.size() + 1, id.size()));
        return part;
    };
    BoardName name{.level = takePart()};
    name.event = FindEvent(call, name.level);
    if (name.event || name.level == "slow") name.level = takePart();
    name.place = id;
    return name;
}

// A run counts on the board of its track, and on those of a nation there and of a region of that.
void CheckBoards(Call& call, const std::vector<std::string>& ids) {
    static const auto places = ReadPlaces();
    Call::CheckCount(ids.size(), "boards", 3);
    // The shortest id is that of the track, the longest names the smallest place.
    const auto [track, longest] = std::ranges::minmax(ids, {}, &std::string::size);
    for (const std::string& id : ids)
        if (!(longest + '|').starts_with(id + '|'))
            throw Refusal(ResponseStatus::FAILED, "These boards do not belong together");
    // The other ids are beginnings of the longest, so its place is the only one to look up.
    const std::string_view place = ReadName(call, longest).place;
    if (!place.empty() && !places.contains(place))
        throw Refusal(ResponseStatus::FAILED, "There is no such nation or region");
    const BoardName name = ReadName(call, track);
    if (name.event &&
        (!std::ranges::count(name.event->tracks, name.level) || !Calendar::TakesTimes(*name.event, call.now)))
        throw Refusal(ResponseStatus::FAILED, "This event takes no such time");
    if (!call.database.Find<int>("SELECT 1 FROM levels WHERE id = ?", name.level))
        throw Refusal(ResponseStatus::FAILED, "There is no such track");
}

// What counts in an event of several tracks is the sum of the player's times on them.
void UpdateOverallTime(Call& call, const std::string& boardId) {
    const BoardName name = ReadName(call, boardId);
    if (!name.event || name.event->tracks.size() < 2) return;
    const std::string place = name.place.empty() ? "" : '|' + std::string(name.place);
    // The place only chooses the board to write to. The ids to add up are the same for the world,
    // a nation and a region.
    Board(call.database, name.event->GetOverallBoardId() + place)
        .SetSum(call.userId, name.event->GetAllTrackBoardIds());
}

// The level whose times a board has.
std::string LevelOf(std::string_view boardId) {
    if (boardId.starts_with("slow|") || boardId.starts_with("event"))
        boardId.remove_prefix(std::min(boardId.find('|'), boardId.size() - 1) + 1);
    return std::string(boardId.substr(0, boardId.find('|')));
}

UploadedRun TakeRun(Storage& storage, const SetHighscore::Request& request, std::vector<ZNFile>& files) {
    // Without boards the level stays empty here, and StoreScore refuses the request.
    const std::string level = request.boardIds.empty() ? "" : LevelOf(request.boardIds.front());
    return UploadedRun::Take(storage, {.levelId = level, .time = request.time}, files);
}

void StoreScore(Call& call, const SetHighscore::Request& request, const UploadedRun& run,
                SetHighscore::Response& answer) {
    const double time = run.time.value_or(0);
    // Written as a negation so that a time that is not a number is refused too: all comparisons
    // with it are false. A run without a time counts as 0 and fails as well.
    if (request.boardIds.empty() || !(time > 0 && time <= longestTime))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "This is no time for a board");
    CheckBoards(call, request.boardIds);

    // A player who has moved to another nation has no time on its board yet, but better ones elsewhere.
    std::vector<Board> wanted;
    for (const std::string& id : request.boardIds) {
        const Board board(call.database, id);
        const auto stored = board.FindTime(call.userId);
        // With 60 stored, 58 is wanted if slower scores may be overwritten and 62 if faster ones
        // may. Both flags together replace any time, even an equal one.
        if (!stored || (request.overwriteSlowerScore && *stored > time) ||
            (request.overwriteFasterScore && *stored < time) ||
            (request.overwriteSlowerScore && request.overwriteFasterScore))
            wanted.push_back(board);
    }
    // The first request comes without files, and they are asked for only if a board wants the
    // time. Nothing is stored until the request comes again with them.
    if (!wanted.empty() && !request.uploaded) {
        call.AskForFiles(answer);
    } else if (!wanted.empty()) {
        // The run is stored once, and all the boards share its key.
        const std::string blobKey = call.AddBlob(call.File("blob"));
        for (Board& board : wanted) board.SetTime(call.userId, time, blobKey);
        // The sums are made from stored times, so this has to wait until every board is written.
        // It covers all the boards of the request, not just the wanted ones.
        for (const std::string& id : request.boardIds) UpdateOverallTime(call, id);
    }
    // Read back from the board, so a better time that was kept is what the player sees.
    answer.bestTime = Board(call.database, request.boardIds.front()).FindTime(call.userId);
}

// Adds the run of another player that is next to a time, one that has not been found yet.
void FindNext(Call& call, std::string_view sql, const std::string& boardId, double time,
              std::vector<GetHighscoresByTime::Score>& scores) {
    using Score = GetHighscoresByTime::Score;
    // As many rows as there are scores could belong to players already found, so one more is
    // enough to reach a new one: with 2 found, 3 rows are read.
    for (Score& next : call.database.Select<Score>(sql, boardId, time, call.userId, scores.size() + 1)) {
        if (std::ranges::find(scores, next.userId, &Score::userId) != scores.end()) continue;
        scores.push_back(std::move(next));
        return;
    }
}

void FindOpponents(Call& call, const GetHighscoresByTime::Request& request,
                   GetHighscoresByTime::Response& answer) {
    const auto slower = request.slowerThanTimes.value_or(std::vector<double>());
    const auto faster = request.fasterThanTimes.value_or(std::vector<double>());
    // Each time costs a query of its own, hence one limit for both lists together.
    Call::CheckCount(slower.size() + faster.size(), "times", 100);
    // The order puts the nearest time first. With others at 61 and 65, asking twice for slower
    // than 60 gives 61 and then 65.
    for (const double time : slower)
        FindNext(call,
                 "SELECT blobKey, userId, time FROM scores WHERE boardId = ? AND time > ? AND userId <> ? "
                 "AND blobKey IS NOT NULL ORDER BY time LIMIT ?",
                 request.boardId, time, answer.scores);
    // Here the nearest is the highest of the lower times, so the order is reversed. Players found
    // in the loop above are not taken again.
    for (const double time : faster)
        FindNext(call,
                 "SELECT blobKey, userId, time FROM scores WHERE boardId = ? AND time < ? AND userId <> ? "
                 "AND blobKey IS NOT NULL ORDER BY time DESC LIMIT ?",
                 request.boardId, time, answer.scores);
}

std::string GiveRun(Call& call, const GetHighscoreBlob::Request& request) {
    // The client names a board and a player, never the key, so it gets only runs that a score
    // refers to.
    const auto blobKey = call.database.Find<std::string>(
        "SELECT blobKey FROM scores WHERE boardId = ? AND userId = ?", request.boardId, request.userId);
    const auto run = call.FindBlob(blobKey.value_or(""));
    if (!run) throw Refusal(ResponseStatus::FAILED, "There is no such run");
    return *run;
}

void ListBoard(Call& call, const GetLeaderboard::Request& request, GetLeaderboard::Response& answer) {
    const Board board(call.database, request.boardId);
    const int pageSize = std::clamp(request.pageSize, 1, 100);
    // A player who has no time on this board gets its top instead.
    const auto time = request.aroundMyTime ? board.FindTime(call.userId) : std::nullopt;
    const auto rows = time ? board.ListAround({*time, call.userId}, pageSize) : board.ListTop(pageSize);
    // Rows whose user is not found are left out, so a page can be shorter than asked for.
    for (const Board::Row& row : rows)
        if (auto user = call.FindUser(row.userId))
            answer.highscores.push_back({{static_cast<float>(row.time)}, std::move(*user)});
}

// Nobody can follow others here, so it is the player's own time.
void ListFollowed(Call& call, const GetFollowingLeaderboard::Request& request,
                  GetFollowingLeaderboard::Response& answer) {
    const auto time = Board(call.database, request.boardId).FindTime(call.userId);
    if (time) answer.highscores.push_back({{static_cast<float>(*time)}, *call.FindUser(call.userId)});
}

void ListRanks(Call& call, const GetLeaderboardRank::Request& request, GetLeaderboardRank::Response& answer) {
    Call::CheckCount(request.boardIds.size(), "boards", maximumBoards);
    for (const std::string& id : request.boardIds) {
        // Only a repetition directly after the first is recognized, which saves counting the board
        // again. Each id gets its own entry, in the order of the request.
        if (!answer.ranks.empty() && answer.ranks.back().boardId == id) {
            // A player without a nation asks twice for each board.
            answer.ranks.push_back(BoardRank(answer.ranks.back()));
            continue;
        }
        const auto [rank, players] = Board(call.database, id).FindSharedPlace(call.userId);
        answer.ranks.push_back({id, rank, players});
    }
}

}  // namespace

void AddHighscoreOperations(Operations& operations) {
    // TakeRun makes the UploadedRun that StoreScore receives.
    operations.Change<SetHighscore>(For::Players, StoreScore, TakeRun);
    operations.Read<GetHighscoreBlob>(For::Everybody, GiveRun);
    operations.Read<GetHighscoresByTime>(For::Everybody, FindOpponents);
    operations.Read<GetLeaderboard>(For::Everybody, ListBoard);
    operations.Read<GetFollowingLeaderboard>(For::Players, ListFollowed);
    operations.Read<GetLeaderboardRank>(For::Players, ListRanks);
}

}  // namespace BackEnd
