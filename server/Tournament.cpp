/*
 * Runs the queue and the games of tournaments. All state lives in database tables, so nothing is
 * kept here between calls. JoinQueue puts players into tournamentQueue; each TellStatus renews the
 * asker's place there and may move those who wait into tournamentResults as one game. No timer
 * drives this: a game begins when somebody who waits asks at the right time, or when LaunchAll
 * forces it. A report and a surrender both go through Count, which settles them against the
 * earlier reports and changes ratings at once.
 */
#include "game/backend/api/Tournament.h"

#include "engine/core/Random.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/Secrets.h"

#include <algorithm>
#include <cmath>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Tournament;
using For = Operations::For;
using Status = AreWeThereYet::Status;

constexpr int firstRating = 1000;
constexpr int ratingOfRank = 100, pipsOfRank = 5;
constexpr int64_t mostPlayers = 5;  // in a game

// In milliseconds
constexpr int64_t second = 1000;
constexpr int64_t longestWait = 20 * second;     // for a full game; then two players are enough
constexpr int64_t longestSilence = 15 * second;  // of somebody who waits
constexpr int64_t longestGame = 15 * 60 * second;
constexpr int64_t keptFor = 24 * 3600 * second;  // a game that is over

// Somebody without a row has firstRating; his row comes with his first change in ChangeRating.
int FindRating(Call& call, const std::string& userId) {
    return call.database.Find<int>("SELECT rating FROM tournamentPlayers WHERE userId = ?", userId)
        .value_or(firstRating);
}

// --- Games

// Begins a game with those who wait longest.
void Launch(Call& call, const std::string& tournamentId) {
    // Who has been silent too long is passed over; his row stays in the queue for now.
    const auto players = call.database.Select<std::string>(
        "SELECT userId FROM tournamentQueue WHERE tournamentId = ? AND lastSeen >= ? ORDER BY since LIMIT ?",
        tournamentId, call.now - longestSilence, mostPlayers);
    const std::string gameId = Secrets::NewText();
    const auto& levels = GameData::Levels();
    // Drawn once, before the loop, so that all players of the game get the same track. The rating
    // stored with it is that of the start, and Count works with it even if the player's rating
    // changes meanwhile.
    const int level = Engine::Random(static_cast<uint64_t>(call.now)).Int(0, static_cast<int>(levels.size()));
    for (const std::string& userId : players) {
        call.database.Run(
            "INSERT INTO tournamentResults (gameId, userId, began, levelId, rating) VALUES (?, ?, ?, ?, ?)",
            gameId, userId, call.now, levels[static_cast<size_t>(level)], FindRating(call, userId));
        call.database.Run("DELETE FROM tournamentQueue WHERE userId = ?", userId);
    }
    // Kept far longer than a game lasts, so that TakeResults can still tell what later reports
    // have changed.
    call.database.Run("DELETE FROM tournamentResults WHERE began < ?", call.now - keptFor);
}

// Returns how many still wait.
int64_t LaunchWhenReady(Call& call, const std::string& tournamentId) {
    // With nobody waiting min(since) has no value, but then count is 0 and the next test returns
    // before it looks at since.
    const auto [count, since] = *call.database.Find<int64_t, int64_t>(
        "SELECT count(*), min(since) FROM tournamentQueue WHERE tournamentId = ? AND lastSeen >= ?",
        tournamentId, call.now - longestSilence);
    // Five begin at once. Two to four begin when the one who came first has waited 20 seconds.
    // Somebody alone waits on.
    if (count < mostPlayers && (count < 2 || call.now - since < longestWait)) return count;
    Launch(call, tournamentId);
    // Of seven, five go and 2 are left; of three who have waited long enough, all go and 0 are
    // left.
    return count - std::min(count, mostPlayers);
}

// The game whose result the player still has to report.
std::optional<std::string> FindGame(Call& call) {
    // A game is found until the player reports, gives up or 15 minutes have passed.
    return call.database.Find<std::string>(
        "SELECT gameId FROM tournamentResults WHERE userId = ? AND NOT hasReported AND began > ? "
        "ORDER BY began DESC",
        call.userId, call.now - longestGame);
}

// Writes the change twice: to the player's rating, which starts from firstRating if he has no row,
// and to the sum for this game, which grows as opponents report and which TakeResults gives out.
void ChangeRating(Call& call, const std::string& gameId, const std::string& userId, int change) {
    call.database.Run(
        "INSERT INTO tournamentPlayers (userId, rating) VALUES (?1, ?2 + ?3) "
        "ON CONFLICT DO UPDATE SET rating = rating + ?3",
        userId, firstRating, change);
    call.database.Run("UPDATE tournamentResults SET change = change + ? WHERE gameId = ? AND userId = ?",
                      change, gameId, userId);
}

struct Result {
    std::string userId;
    double rating = 0;
    double time = 0;
    double distance = 0;

    ENGINE_DESCRIBE(Result, (), userId, rating, time, distance)
};

// Compares a player's result with those that are known. So each pair counts once: what one gains, the other
// loses, the more the less it was to be expected.
void Count(Call& call, const std::string& gameId, double time, double distance) {
    constexpr double largestChange = 16, ratingForTenToOne = 400;
    // The caller must have a row in this game, which holds for ids that come from FindGame.
    const double rating = *call.database.Find<double>(
        "SELECT rating FROM tournamentResults WHERE gameId = ? AND userId = ?", gameId, call.userId);
    for (const Result& other : call.database.Select<Result>(
             "SELECT userId, rating, time, distance FROM tournamentResults WHERE gameId = ? AND hasReported",
             gameId)) {
        // Less time wins; at equal times the greater distance does, hence the minus sign. Those
        // who did not finish share noTime, so distance alone ranks them.
        const auto mine = std::tuple(time, -distance), theirs = std::tuple(other.time, -other.distance);
        const double result = mine < theirs ? 1 : theirs < mine ? 0 : 0.5;
        const double expected = 1 / (1 + std::pow(10, (other.rating - rating) / ratingForTenToOne));
        // Between equals a win brings 16 and a draw 0. If a player of 1000 beats one of 1400,
        // expected is 1 / 11 and he gains 29; had the favourite won, it would have been 3.
        const int change = static_cast<int>(std::lround(2 * largestChange * (result - expected)));
        ChangeRating(call, gameId, call.userId, change);
        ChangeRating(call, gameId, other.userId, -change);
    }
    // Must follow the loop, which takes every row that has reported: the caller would otherwise
    // meet himself there.
    call.database.Run(
        "UPDATE tournamentResults SET hasReported = 1, time = ?, distance = ? WHERE gameId = ? AND userId = "
        "?",
        time, distance, gameId, call.userId);
}

// --- Operations

constexpr double noTime = 1e9;  // of somebody who has not reached the finish

// Leaving an open game counts as a report without time or distance, so whoever has finished wins
// against the one who left, whether he reported before or does so later.
void GiveUp(Call& call) {
    if (const auto gameId = FindGame(call)) Count(call, *gameId, noTime, 0);
    call.database.Run("DELETE FROM tournamentQueue WHERE userId = ?", call.userId);
}

void JoinQueue(Call& call, const SignUp::Request& request, SignUp::Response&) {
    Call::CheckText(request.tournamentId, "The tournament");
    Call::CheckCount(request.memberIds.size(), "members", mostPlayers);
    std::vector<std::string> members = request.memberIds;
    members.push_back(request.userId.empty() ? call.userId : request.userId);
    for (const std::string& member : members) {
        if (member != call.userId && call.level == ZarvoNet::Authentication::User)
            throw Refusal(ResponseStatus::BELONGS_TO_OTHER_USER, "Everybody signs up himself");
        if (!call.FindUser(member)) throw Refusal(ResponseStatus::FAILED, "There is no such player");
        // Before the insert, since GiveUp also deletes the caller's place in the queue. It acts on
        // call.userId, so it cannot serve for the other members.
        if (member == call.userId) GiveUp(call);  // the game that he has left
        call.database.Run(
            "INSERT OR REPLACE INTO tournamentQueue (userId, tournamentId, since, lastSeen) "
            "VALUES (?, ?, ?3, ?3)",
            member, request.tournamentId, call.now);
    }
}

// Returns how the player's place in a queue stands.
Status AskInQueue(Call& call, AreWeThereYet::Response& answer) {
    const auto place = call.database.Find<std::string, int64_t>(
        "SELECT tournamentId, lastSeen FROM tournamentQueue WHERE userId = ?", call.userId);
    if (!place) return Status::Idle;
    const auto& [tournamentId, lastSeen] = *place;
    // Asking is what keeps a place. After 15 seconds of silence it is lost, and the player is told
    // Cancelled once; the next time he is Idle.
    if (lastSeen < call.now - longestSilence) {
        call.database.Run("DELETE FROM tournamentQueue WHERE userId = ?", call.userId);
        return Status::Cancelled;
    }
    // Renewed before the count, so that LaunchWhenReady sees the asker among those who wait.
    call.database.Run("UPDATE tournamentQueue SET lastSeen = ? WHERE userId = ?", call.now, call.userId);
    answer.playersInQueue = LaunchWhenReady(call, tournamentId);
    return Status::Queued;
}

// An open game overrides the answer of the queue. So if this very request launches a game with the
// asker in it, Queued gives way to InGame at once.
void TellStatus(Call& call, const AreWeThereYet::Request&, AreWeThereYet::Response& answer) {
    answer.status = AskInQueue(call, answer);
    const auto gameId = FindGame(call);
    if (!gameId) return;
    answer.status = Status::InGame;
    answer.gameId = *gameId;
    for (auto& [userId, levelId, rating] : call.database.Select<std::string, std::string, int>(
             "SELECT userId, levelId, rating FROM tournamentResults WHERE gameId = ?", answer.gameId)) {
        answer.levelId = std::move(levelId);
        answer.players.push_back({userId, call.FindUser(userId).value_or(User()).username, rating});
    }
}

// Counts the caller's own result if the game is still open to him, then tells the ratings. A
// repeated report only gets the ratings, since FindGame no longer finds the game.
void TakeResults(Call& call, const ReportResults::Request& request, ReportResults::Response& answer) {
    Call::CheckCount(request.results.size(), "results", mostPlayers);
    if (FindGame(call) == request.gameId)
        for (const ReportResults::PlayerResult& result : request.results) {
            if (result.userId != call.userId) continue;
            // No time means that he did not finish. The 1 merely passes the check; what Count gets
            // is noTime. The negated tests refuse NaN as well.
            const auto time = static_cast<double>(result.time.value_or(1));
            if (!(time > 0) || !(result.distance >= 0))
                throw Refusal(ResponseStatus::WRONG_PARAMETERS, "This is no result");
            Count(call, request.gameId, static_cast<double>(result.time.value_or(noTime)),
                  static_cast<double>(result.distance));
            break;
        }
    const auto players = call.database.Select<std::string, int, int>(
        "SELECT userId, rating, change FROM tournamentResults WHERE gameId = ?", request.gameId);
    if (std::ranges::none_of(players, [&](const auto& player) { return std::get<0>(player) == call.userId; }))
        throw Refusal(ResponseStatus::FAILED, "There is no such game");
    // These are the changes so far: they may still move while others have not reported.
    for (const auto& [userId, rating, change] : players)
        for (const ReportResults::PlayerResult& result : request.results)
            if (result.userId == userId && result.calculateRating)
                answer.playerRatings[userId] = {rating, rating + change, change};
}

void GiveRating(Call& call, const GetRating::Request&, GetRating::Response& answer) {
    // Losses can push a rating below 0, where the division and remainder would give odd ranks. A
    // rating of 1370 makes rank 14 with 70 * 5 / 100 = 3 pips; pips run from 0 to 4.
    const int rating = std::max(FindRating(call, call.userId), 0);
    answer.rank = 1 + rating / ratingOfRank;
    answer.pips = rating % ratingOfRank * pipsOfRank / ratingOfRank;
    answer.maxPips = pipsOfRank;
}

void LeaveTournament(Call& call, const Leave::Request&, Leave::Response&) {
    GiveUp(call);
}

// Ignores how many wait and for how long, so even one player gets a game; Launch still passes over
// the silent ones.
void LaunchAll(Call& call, const DebugLaunch::Request&, DebugLaunch::Response&) {
    for (const std::string& id :
         call.database.Select<std::string>("SELECT DISTINCT tournamentId FROM tournamentQueue"))
        Launch(call, id);
}

}  // namespace

// AreWeThereYet is registered with Change although it looks like a question: it renews places and
// launches games.
void AddTournamentOperations(Operations& operations) {
    operations.Change<SignUp>(For::Players, JoinQueue);
    operations.Change<AreWeThereYet>(For::Players, TellStatus);
    operations.Change<ReportResults>(For::Players, TakeResults);
    operations.Read<GetRating>(For::Players, GiveRating);
    operations.Change<Leave>(For::Players, LeaveTournament);
    operations.Change<DebugLaunch>(For::Moderators, LaunchAll);
}

}  // namespace BackEnd
