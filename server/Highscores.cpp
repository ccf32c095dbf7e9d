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
    const auto end = std::from_chars(part.data() + start.size(), part.data() + part.size(), id).ptr;
    return end == part.data() + part.size() ? Calendar::Find(id, call.now) : std::nullopt;
}

// A board's id is [slow|]LEVEL[|NATION[|REGION]] or eventNUMBER|LEVEL[|NATION[|REGION]], where "overall" may
// stand for the level.
bool TakesTimes(Call& call, std::string_view id) {
    static const auto places = ReadPlaces();
    const auto takePart = [&id] {
        const std::string_view part = id.substr(0, id.find('|'));
        id.remove_prefix(std::min(part.size() + 1, id.size()));
        return part;
    };
    std::string_view level = takePart();
    const auto event = FindEvent(call, level);
    if (event || level == "slow") level = takePart();
    if (!id.empty() && !places.contains(id)) return false;
    if (event)
        return Calendar::TakesTimes(*event, call.now) &&
               (level == "overall" || std::ranges::find(event->tracks, level) != event->tracks.end());
    return call.database.Find<int>("SELECT 1 FROM levels WHERE id = ?", level).has_value();
}

void CheckBoards(Call& call, const std::vector<std::string>& ids) {
    Call::CheckCount(ids.size(), "boards", maximumBoards);
    for (const std::string& id : ids)
        if (!TakesTimes(call, id)) throw Refusal(ResponseStatus::FAILED, "There is no board for this time");
}

// The overall time is the sum of the player's times on several boards; there is none before he has them all.
void UpdateOverallTime(Call& call, const SetHighscore::Request& request) {
    if (!request.overallIds || !request.overallSumIds || request.overallSumIds->empty()) return;
    double sum = 0;
    for (const std::string& id : *request.overallSumIds) {
        const auto time = Board(call.database, id).FindTime(call.userId);
        if (!time) return;
        sum += *time;
    }
    for (const std::string& id : *request.overallIds)
        Board(call.database, id).SetTime(call.userId, sum, std::nullopt);
}

// The level whose times a board has.
std::string_view LevelOf(std::string_view boardId) {
    if (boardId.starts_with("slow|") || boardId.starts_with("event"))
        boardId.remove_prefix(std::min(boardId.find('|'), boardId.size() - 1) + 1);
    return boardId.substr(0, boardId.find('|'));
}

UploadedRun TakeRun(Storage& storage, const SetHighscore::Request& request, std::vector<ZNFile>& files) {
    if (request.boardIds.empty()) throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There is no board");
    const std::string_view level = LevelOf(request.boardIds.front());
    if (!std::ranges::all_of(request.boardIds, [&](const auto& id) { return LevelOf(id) == level; }))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "A run counts on one track");
    return UploadedRun::Take(storage, {.levelId = std::string(level), .time = request.time}, files);
}

void StoreScore(Call& call, const SetHighscore::Request& request, const UploadedRun&,
                SetHighscore::Response& answer) {
    CheckBoards(call, request.boardIds);
    CheckBoards(call, request.overallIds.value_or(std::vector<std::string>()));
    CheckBoards(call, request.overallSumIds.value_or(std::vector<std::string>()));
    if (request.boardIds.empty() || !(request.time > 0 && request.time <= longestTime))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "This is no time for a board");

    // A player who has moved to another nation has no time on its board yet, but better ones elsewhere.
    std::vector<Board> wanted;
    for (const std::string& id : request.boardIds) {
        const Board board(call.database, id);
        const auto stored = board.FindTime(call.userId);
        if (!stored || (request.overwriteSlowerScore && *stored > request.time) ||
            (request.overwriteFasterScore && *stored < request.time) ||
            (request.overwriteSlowerScore && request.overwriteFasterScore))
            wanted.push_back(board);
    }
    if (!wanted.empty() && !request.uploaded) {
        call.AskForFiles(answer);
    } else if (!wanted.empty()) {
        const std::string blobKey = call.AddBlob(call.File("blob"));
        for (Board& board : wanted) board.SetTime(call.userId, request.time, blobKey);
        UpdateOverallTime(call, request);
    }
    answer.bestTime = Board(call.database, request.boardIds.front()).FindTime(call.userId);
}

// Adds the run of another player that is next to a time, one that has not been found yet.
void FindNext(Call& call, std::string_view sql, const std::string& boardId, double time,
              std::vector<GetHighscoresByTime::Score>& scores) {
    for (auto& [blobKey, userId, found] : call.database.Select<std::string, std::string, double>(
             sql, boardId, time, call.userId, scores.size() + 1)) {
        if (std::ranges::find(scores, userId, &GetHighscoresByTime::Score::userId) != scores.end()) continue;
        scores.push_back({std::move(blobKey), std::move(userId), found});
        return;
    }
}

void FindOpponents(Call& call, const GetHighscoresByTime::Request& request,
                   GetHighscoresByTime::Response& answer) {
    const auto slower = request.slowerThanTimes.value_or(std::vector<double>());
    const auto faster = request.fasterThanTimes.value_or(std::vector<double>());
    Call::CheckCount(slower.size() + faster.size(), "times", 100);
    for (const double time : slower)
        FindNext(call,
                 "SELECT blobKey, userId, time FROM scores WHERE boardId = ? AND time > ? AND userId <> ? "
                 "AND blobKey IS NOT NULL ORDER BY time LIMIT ?",
                 request.boardId, time, answer.scores);
    for (const double time : faster)
        FindNext(call,
                 "SELECT blobKey, userId, time FROM scores WHERE boardId = ? AND time < ? AND userId <> ? "
                 "AND blobKey IS NOT NULL ORDER BY time DESC LIMIT ?",
                 request.boardId, time, answer.scores);
}

std::string GiveRun(Call& call, const GetHighscoreBlob::Request& request) {
    const auto blobKey = call.database.Find<std::string>(
        "SELECT blobKey FROM scores WHERE boardId = ? AND userId = ?", request.boardId, request.userId);
    const auto run = call.FindBlob(blobKey.value_or(""));
    if (!run) throw Refusal(ResponseStatus::FAILED, "There is no such run");
    return *run;
}

void ListBoard(Call& call, const GetLeaderboard::Request& request, GetLeaderboard::Response& answer) {
    const Board board(call.database, request.boardId);
    const int pageSize = std::clamp(request.pageSize, 1, 100);
    const auto time = request.aroundMyTime ? board.FindTime(call.userId) : std::nullopt;
    const auto rows = time ? board.ListAround({*time, call.userId}, pageSize) : board.ListTop(pageSize);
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
        if (!answer.ranks.empty() && answer.ranks.back().boardId == id) {
            // A player without a nation asks twice for each board.
            answer.ranks.push_back(BoardRank(answer.ranks.back()));
            continue;
        }
        const auto [rank, players] = Board(call.database, id).FindPlace(call.userId);
        answer.ranks.push_back({id, rank, players});
    }
}

}  // namespace

void AddHighscoreOperations(Operations& operations) {
    operations.Change<SetHighscore>(For::Players, StoreScore, TakeRun);
    operations.Read<GetHighscoreBlob>(For::Everybody, GiveRun);
    operations.Read<GetHighscoresByTime>(For::Everybody, FindOpponents);
    operations.Read<GetLeaderboard>(For::Everybody, ListBoard);
    operations.Read<GetFollowingLeaderboard>(For::Players, ListFollowed);
    operations.Read<GetLeaderboardRank>(For::Players, ListRanks);
}

}  // namespace BackEnd
