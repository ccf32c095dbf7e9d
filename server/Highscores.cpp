#include "game/backend/api/Highscores.h"

#include "server/Operations.h"

#include <algorithm>

namespace BackEnd {
namespace {

using namespace ZarvoNet;
using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

constexpr double longestTime = 900;    // in seconds
constexpr size_t maximumBoards = 200;  // in one request

std::optional<double> FindTime(Call& call, std::string_view boardId) {
    return call.database.Find<double>("SELECT time FROM scores WHERE boardId = ? AND userId = ?", boardId,
                                      call.userId);
}

void SetTime(Call& call, std::string_view boardId, double time, const std::optional<std::string>& blobKey) {
    call.database.Run(
        "INSERT INTO scores (boardId, userId, time, blobKey) VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET time = excluded.time, blobKey = excluded.blobKey",
        boardId, call.userId, time, blobKey);
}

void CheckBoards(const std::vector<std::string>& ids) {
    Call::CheckCount(ids.size(), "boards", maximumBoards);
    for (const std::string& id : ids) Call::CheckText(id, "A board's id", 200);
}

// The overall time is the sum of the player's times on several boards; there is none before he has them all.
void UpdateOverallTime(Call& call, const SetHighscore::Request& request) {
    if (!request.overallIds || !request.overallSumIds || request.overallSumIds->empty()) return;
    double sum = 0;
    for (const std::string& id : *request.overallSumIds) {
        const auto time = FindTime(call, id);
        if (!time) return;
        sum += *time;
    }
    for (const std::string& id : *request.overallIds) SetTime(call, id, sum, std::nullopt);
}

void StoreScore(Call& call, const SetHighscore::Request& request, SetHighscore::Response& answer) {
    CheckBoards(request.boardIds);
    CheckBoards(request.overallIds.value_or(std::vector<std::string>()));
    CheckBoards(request.overallSumIds.value_or(std::vector<std::string>()));
    if (request.boardIds.empty() || !(request.time > 0 && request.time <= longestTime))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "This is no time for a board");

    // A player who has moved to another nation has no time on its board yet, but better ones elsewhere.
    std::vector<std::string> wanted;
    for (const std::string& id : request.boardIds) {
        const auto stored = FindTime(call, id);
        if (!stored || (request.overwriteSlowerScore && *stored > request.time) ||
            (request.overwriteFasterScore && *stored < request.time) ||
            (request.overwriteSlowerScore && request.overwriteFasterScore))
            wanted.push_back(id);
    }
    if (!wanted.empty() && !request.uploaded) {
        call.AskForFiles(answer);
    } else if (!wanted.empty()) {
        const std::string blobKey = call.AddBlob(call.File("blob"));
        for (const std::string& id : wanted) SetTime(call, id, request.time, blobKey);
        UpdateOverallTime(call, request);
    }
    answer.bestTime = FindTime(call, request.boardIds.front());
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

// How many players are before the one who asks.
int64_t CountBefore(Call& call, const std::string& boardId, double time) {
    return *call.database.Find<int64_t>(
        "SELECT count(*) FROM scores WHERE boardId = ? AND (time, userId) < (?, ?)", boardId, time,
        call.userId);
}

void ListBoard(Call& call, const GetLeaderboard::Request& request, GetLeaderboard::Response& answer) {
    const int pageSize = std::clamp(request.pageSize, 1, 100);
    int64_t start = 0;
    if (request.aroundMyTime)
        if (const auto time = FindTime(call, request.boardId))
            start = std::max<int64_t>(CountBefore(call, request.boardId, *time) - pageSize / 2, 0);
    for (auto& [time, userId, username, avatarKey, level] :
         call.database.Select<float, std::string, std::string, std::string, Authentication>(
             "SELECT time, userId, username, avatarKey, authentication FROM scores "
             "JOIN users ON users.id = userId WHERE boardId = ? ORDER BY time, userId LIMIT ? OFFSET ?",
             request.boardId, pageSize, start))
        answer.highscores.push_back({time, call.ListUser(userId, username, avatarKey, level)});
}

void ListRanks(Call& call, const GetLeaderboardRank::Request& request, GetLeaderboardRank::Response& answer) {
    CheckBoards(request.boardIds);
    for (const std::string& id : request.boardIds) {
        const auto time = FindTime(call, id);
        answer.ranks.push_back(
            {id, time ? CountBefore(call, id, *time) + 1 : 0,
             *call.database.Find<int64_t>("SELECT count(*) FROM scores WHERE boardId = ?", id)});
    }
}

}  // namespace

void AddHighscoreOperations(Operations& operations) {
    operations.Add<SetHighscore>(For::Players, StoreScore);

    operations.Add<GetHighscoreBlob>(For::Everybody, [](Call& call, const auto& request) {
        const auto run = call.database.Find<std::string>(
            "SELECT data FROM scores JOIN blobs ON key = blobKey WHERE boardId = ? AND userId = ?",
            request.boardId, request.userId);
        if (!run) throw Refusal(ResponseStatus::FAILED, "There is no such run");
        return *run;
    });

    operations.Add<GetHighscoresByTime>(For::Everybody, FindOpponents);
    operations.Add<GetLeaderboard>(For::Everybody, ListBoard);
    operations.Add<GetLeaderboardRank>(For::Players, ListRanks);
}

}  // namespace BackEnd
