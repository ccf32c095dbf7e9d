/*
 * Runs matches between two players, or a player and a bot, from the search to the booking of
 * trophies. Match pairs two players in the searches table, and Start turns the pair into two rows
 * of challenges that name each other; a bot match has one row. StoreRun keeps the best run of an
 * active side, and Finish or FinishBot compares the sides and passes them to Reward, which books
 * the trophies and marks a side as decided. Requests may be repeated when an answer was lost, so
 * the handlers look at the stored rows before they act.
 */
#include "game/backend/api/Versus.h"

#include "engine/core/Random.h"
#include "game/backend/api/Unsent.h"
#include "server/GameData.h"
#include "server/Leagues.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "server/Secrets.h"
#include "server/UploadedRun.h"

#include <algorithm>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux::Versus;
using ZarvoNet::API::Qrux::AddTrophies;
using For = Operations::For;
using Status = Challenge::Status;

constexpr int trophiesForWin = 10, trophiesForLoss = -5;
constexpr int mostGift = 100'000;  // trophies, by moderators
constexpr int challengeSeconds = 120;

// In milliseconds
constexpr int64_t second = 1000;
constexpr int64_t longestSearch = 5 * second;       // for a player; then he gets a bot
constexpr int64_t longestSilence = 3 * second;      // of somebody who searches; he has left
constexpr int64_t longestHesitation = 12 * second;  // to start; whoever misses an answer asks again after 10
constexpr int64_t longestStart = 60 * second;       // until both sides of a match have heard of it
constexpr int64_t extraTime = 120 * second;         // to load the race, and to end a run that has begun
constexpr int64_t pauseOfPair = 10 * 60 * second;   // before two players meet again
constexpr int64_t keptFor = 30 * 24 * 3600 * second;

// --- The sides of a match

struct Side {
    std::string userId;
    // This is the id of the other side's challenge and not of a player, unlike the opponentId of a
    // Search.
    std::string opponentId;  // of the other side; empty against a bot
    int64_t botId = 0;
    Challenge challenge;

    ENGINE_DESCRIBE(Side, (), userId, opponentId, botId, challenge)
};

// Makes a side in memory only; the caller sets opponentId or botId and then calls Store. Start
// makes both sides in one call, so they share call.now and end at the same moment.
Side MakeSide(Call& call, const std::string& userId, const std::string& levelId, int seconds) {
    const int trophies = Leagues::Find(call.database, userId).trophies;
    return {.userId = userId,
            .challenge = {.id = Secrets::NewText(),
                          .creationDate = call.now,
                          .levelId = levelId,
                          .challengeSeconds = seconds,
                          .trophiesBeforeChallenge = trophies,
                          .tierAfterChallenge = Leagues::TierOf(trophies)}};
}

// Inserts a side or, when its id is known, replaces only the blob key and the record. The columns
// for owner, opponent and bot stay as first inserted, so a later change of these in a Side would
// not be kept.
void Store(Call& call, const Side& side) {
    call.database.Run(
        "INSERT INTO challenges (id, userId, opponentId, botId, created, blobKey, record) "
        "VALUES (?, ?, ?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET blobKey = excluded.blobKey, record = excluded.record",
        side.challenge.id, side.userId, side.opponentId, side.botId, side.challenge.creationDate,
        side.challenge.blobKey, Engine::Json::Write(side.challenge, Engine::Json::Dialect::Wire));
}

std::optional<Side> FindSide(Call& call, const std::string& challengeId) {
    return call.database.Find<Side>(
        "SELECT userId, opponentId, botId, record AS challenge FROM challenges WHERE id = ?", challengeId);
}

// For requests that change a side. A side of somebody else gets the same refusal as one that does
// not exist.
Side FindOwnSide(Call& call, const std::string& challengeId) {
    auto side = FindSide(call, challengeId);
    if (!side || side->userId != call.userId) throw Refusal(ResponseStatus::FAILED, "There is no such match");
    return std::move(*side);
}

int64_t EndOf(const Challenge& challenge) {
    return challenge.creationDate + challenge.challengeSeconds * second;
}

bool IsDecided(const Side& side) {
    return side.challenge.status == Status::Rewarded;
}

// Books the trophies of a side. `comparison` is negative when it has won.
void Reward(Call& call, Side& side, int comparison) {
    // The standing is read afresh, as other matches may have changed it since this one began.
    // Callers check IsDecided first, since each call here books once more.
    auto standing = Leagues::Find(call.database, side.userId);
    const int before = standing.trophies;
    // The floor of 0 can shrink a loss: 3 trophies become 0, and trophiesWonOrLost below is then
    // -3 and not -5.
    standing.trophies = std::max(before + (comparison < 0   ? trophiesForWin
                                           : comparison > 0 ? trophiesForLoss
                                                            : 0),
                                 0);
    // Only a side that came to the finish moves the pace. GiveUp clears finishTime beforehand, so
    // giving up leaves the pace as it was.
    if (const auto time = side.challenge.finishTime)
        standing.pace = Riders::FollowPace(call.database, standing.pace, side.challenge.levelId, *time);
    ++standing.matches;
    Leagues::Set(call.database, side.userId, standing);
    side.challenge.status = Status::Rewarded;
    side.challenge.trophiesWonOrLost = standing.trophies - before;
    side.challenge.tierAfterChallenge = Leagues::TierOf(standing.trophies);
    Store(call, side);
}

// --- Finding an opponent

// A track for players with so many trophies that the one who asks has not raced on lately. The later ones of
// the career are for the better leagues.
std::string ChooseTrack(Call& call, int trophies, const std::vector<std::string>& lastTracks) {
    constexpr ptrdiff_t choice = 10;
    std::vector<std::string> tracks = GameData::Levels();
    const auto fitting =
        static_cast<ptrdiff_t>(Leagues::ProgressOf(trophies) * static_cast<double>(tracks.size()));
    // The window of ten is centred on the player's progress and pushed back inside the list. With
    // 60 tracks, progress 0.5 gives the tracks 25 to 34, progress 0 gives 0 to 9, and progress 1
    // gives 50 to 59. There must be at least ten levels, or the upper bound of the clamp would lie
    // below the lower.
    const ptrdiff_t first = std::clamp<ptrdiff_t>(fitting - choice / 2, 0, std::ssize(tracks) - choice);
    tracks = {tracks.begin() + first, tracks.begin() + first + choice};
    std::erase_if(
        tracks, [&](const std::string& id) { return std::ranges::find(lastTracks, id) != lastTracks.end(); });
    // He may have raced on all ten lately; then he gets the first level of the whole list.
    if (tracks.empty()) return GameData::Levels().front();
    return tracks[static_cast<size_t>(
        Engine::Random(static_cast<uint64_t>(call.now)).Int(0, static_cast<int>(tracks.size())))];
}

// A player may have several devices, but nobody rides many matches at once.
void CheckMatches(Call& call) {
    constexpr ptrdiff_t mostMatches = 3;
    // Only matches younger than 120 seconds are looked at, so one that was left without an end
    // stops counting after that time.
    const auto records =
        call.database.Select<std::string>("SELECT record FROM challenges WHERE userId = ? AND created > ?",
                                          call.userId, call.now - challengeSeconds * second);
    const auto isUnderWay = [](const std::string& record) {
        return Engine::Json::Read<Challenge>(record).status == Status::Active;
    };
    if (std::ranges::count_if(records, isUnderWay) >= mostMatches)
        throw Refusal(ResponseStatus::USER_MESSAGE, "You are still racing in other matches");
}

// The place of a player in the queue. Once two are paired, each row names the other player, and
// Start takes them for a pair only while both still do so.
struct Search {
    std::string userId;
    // It also tells searches apart: Match takes a request with another time as a new search.
    int64_t began = 0;       // as the player says
    std::string client;      // the address that it comes from
    std::string opponentId;  // empty until somebody has been found
    std::string levelId;
    bool isReady = false;  // the player has asked for the match

    Sender sender() const { return {userId, client}; }

    ENGINE_DESCRIBE(Search, (), userId, began, client, opponentId, levelId, isReady)
};

std::optional<Search> FindSearch(Call& call, const std::string& userId) {
    return call.database.Find<Search>(
        "SELECT userId, began, client, opponentId, levelId, isReady FROM searches WHERE userId = ?", userId);
}

void EndSearch(Call& call, const std::string& userId) {
    call.database.Run("DELETE FROM searches WHERE userId = ?", userId);
}

// A player who searches asks every half second, and so does one who waits for the other to start.
void EndForgottenSearches(Call& call) {
    // A row last seen 5 seconds ago goes only if it has no opponent; a paired one may be silent
    // for 12. The desertion taken for a paired player is not given back here.
    call.database.Run("DELETE FROM searches WHERE lastSeen < ? OR (opponentId = '' AND lastSeen < ?)",
                      call.now - longestHesitation, call.now - longestSilence);
}

// Pairs the player with somebody else who searches, of about as many trophies; only when nobody like that
// comes for a while, with anybody. Those who have just met do not meet again: two who know each other could
// win as often as they like.
//
// Both count as deserters until their match begins. So it does not matter how one of them leaves the other,
// and whoever does so again and again races only against bots for a while.
void FindOpponent(Call& call, Search& search, int trophies, const std::vector<std::string>& lastTracks) {
    constexpr int like = 100, any = 1'000'000;  // trophies apart
    const bool isChoosy = call.now - search.began < longestSearch / 2;
    // Besides its answer this has an effect: it takes one desertion from the player's allowance.
    // Has comes first, so a player whose idleRacers allowance is used up loses nothing. The search
    // below stops at the first one admitted, so nobody after him is charged.
    const auto admit = [&](const Search& player) {
        return call.allowances.idleRacers.Has(player.sender(), 1, call.now) &&
               call.allowances.desertions.Take(player.sender(), 1, call.now);
    };
    if (!admit(search)) return;
    // For a trusted caller ?2 is the present moment, so no earlier match counts and the pause
    // between two meetings falls away. The nearest in trophies come first.
    const auto others = call.database.Select<Search>(
        "SELECT userId, client FROM searches WHERE userId <> ?1 AND opponentId = '' "
        "AND abs(trophies - ?3) <= ?4 AND userId NOT IN "
        "(SELECT other.userId FROM challenges AS own JOIN challenges AS other ON other.id = own.opponentId "
        "WHERE own.userId = ?1 AND own.created > ?2) ORDER BY abs(trophies - ?3)",
        call.userId, call.isTrusted ? call.now : call.now - pauseOfPair, trophies, isChoosy ? like : any);
    const auto other = std::ranges::find_if(others, admit);
    // Nobody was left alone, so the searcher gets back what admit took from him above.
    if (other == others.end()) return call.allowances.desertions.GiveBack(search.sender(), 1, call.now);
    search.opponentId = other->userId;
    search.levelId = ChooseTrack(call, trophies, lastTracks);
    // This writes the other player's row; Match writes the caller's own. On the other's next
    // request Match finds the opponent in his row and answers with the same track.
    call.database.Run("UPDATE searches SET opponentId = ?, levelId = ?, lastSeen = ? WHERE userId = ?",
                      call.userId, search.levelId, call.now, search.opponentId);
}

// Ends the search of somebody who has been found and has not left the other one.
void Acquit(Call& call, const Search& search) {
    call.allowances.desertions.GiveBack(search.sender(), 1, call.now);
    EndSearch(call, search.userId);
}

void Match(Call& call, const MatchmakeChallenge::Request& request, MatchmakeChallenge::Response& answer) {
    Call::CheckCount(request.lastPlayedTracks.size(), "tracks", 100);
    CheckMatches(call);
    EndForgottenSearches(call);
    auto search = FindSearch(call, call.userId);
    // A new search drops an old pairing, whose desertion stays taken. The same time again
    // continues the stored search, so a repeated request gets the same opponent.
    if (!search || search->began != request.initialRequestTime)
        search = {
            .userId = call.userId, .began = request.initialRequestTime, .client = call.sender().address};
    if (search->opponentId.empty()) {
        const int trophies = Leagues::Find(call.database, call.userId).trophies;
        FindOpponent(call, *search, trophies, request.lastPlayedTracks);
        // A search that began at 1000 and finds nobody at 6000 has timed out. Its row is deleted,
        // so that nobody is paired with a player who has been sent on to a bot.
        answer.matchmakingTimedOut = search->opponentId.empty() && call.now - search->began >= longestSearch;
        if (answer.matchmakingTimedOut) return EndSearch(call, call.userId);
        call.database.Run(
            "INSERT OR REPLACE INTO searches "
            "(userId, began, lastSeen, trophies, client, opponentId, levelId) VALUES (?, ?, ?, ?, ?, ?, ?)",
            search->userId, search->began, call.now, trophies, search->client, search->opponentId,
            search->levelId);
    }
    answer.opponentUserId = search->opponentId;
    answer.levelId = search->levelId;
    answer.opponentTrophyCount = Leagues::Find(call.database, search->opponentId).trophies;
}

void MatchBot(Call& call, const MatchmakeBotChallenge::Request& request,
              MatchmakeBotChallenge::Response& answer) {
    Call::CheckCount(request.lastPlayedTracks.size(), "tracks", 100);
    Engine::Random random(static_cast<uint64_t>(call.now));
    const auto bot = Riders::Choose(call.database, Leagues::Find(call.database, call.userId),
                                    request.lastPlayedTracks, random);
    if (!bot) throw Refusal(ResponseStatus::FAILED, "There is nobody to race against");
    // An earlier match against him that its player has forgotten.
    call.database.Run("DELETE FROM challenges WHERE userId = ? AND botId = ? AND created < ?", call.userId,
                      bot->challenge.id, call.now - longestStart);
    // This only proposes a bot. StartBot makes the match when the player comes back with the
    // botId.
    answer.opponentUserId = bot->userId;
    answer.levelId = bot->challenge.levelId;
    answer.botId = bot->challenge.id;
    answer.opponentTrophyCount = bot->challenge.trophies;
}

void Cancel(Call& call, const CancelChallenge::Request&, CancelChallenge::Response&) {
    // A paired player who cancels is not acquitted, so his desertion stays taken. The other one
    // learns of it in Start, where the missing row makes isThere false.
    EndSearch(call, call.userId);
}

// --- Racing

// Until he has sent a run, a racer counts as one who has only come to let the other ride alone.
void AwaitRun(Call& call, const Side& side, const std::string& client) {
    // The row is written only if something was taken, so EndAwaitingRun gives back no more than
    // that. It keeps the client because the run may arrive from another address.
    if (call.allowances.idleRacers.Take({side.userId, client}, 1, call.now))
        call.database.Run("INSERT INTO idleRacers (challengeId, client) VALUES (?, ?)", side.challenge.id,
                          client);
}

void EndAwaitingRun(Call& call, const Side& side) {
    const auto client = call.database.Find<std::string>("SELECT client FROM idleRacers WHERE challengeId = ?",
                                                        side.challenge.id);
    if (!client) return;
    // The row goes along with this, so a second, better run in the same match gives nothing back.
    call.allowances.idleRacers.GiveBack({side.userId, *client}, 1, call.now);
    call.database.Run("DELETE FROM idleRacers WHERE challengeId = ?", side.challenge.id);
}

// The match begins when both players have asked for it, so that nobody rides alone. Whoever asks first hears
// of no match yet, and asks again.
void Start(Call& call, const StartChallenge::Request& request, StartChallenge::Response& answer) {
    const std::string& opponent = request.opponentUserId;
    EndForgottenSearches(call);
    // The first to ask finds the other not ready, marks himself and returns. The second finds that
    // mark, and his call makes both sides. When the first asks again, his search is gone and he
    // goes straight to the query for a begun match.
    const auto search = FindSearch(call, call.userId);
    if (search && search->opponentId == opponent) {
        const auto other = FindSearch(call, opponent);
        const bool isThere = other && other->opponentId == call.userId;
        if (isThere && !other->isReady)
            return call.database.Run("UPDATE searches SET isReady = 1, lastSeen = ? WHERE userId = ?",
                                     call.now, call.userId);
        // The caller has come back, so he is acquitted even when the other has left. In that case
        // the other's desertion stays taken.
        Acquit(call, *search);
        if (isThere) {
            Acquit(call, *other);
            Side mine = MakeSide(call, call.userId, search->levelId, challengeSeconds);
            Side theirs = MakeSide(call, opponent, search->levelId, challengeSeconds);
            mine.opponentId = theirs.challenge.id;
            theirs.opponentId = mine.challenge.id;
            Store(call, mine);
            Store(call, theirs);
            AwaitRun(call, mine, search->client);
            AwaitRun(call, theirs, other->client);
        }
    }
    // This serves both players and repeated requests alike. The match must be younger than 60
    // seconds and name a challenge of that opponent; a bot match has an empty opponentId and does
    // not fit.
    const auto begun = call.database.Find<std::string>(
        "SELECT id FROM challenges WHERE userId = ? AND created > ? AND opponentId IN "
        "(SELECT id FROM challenges WHERE userId = ?) ORDER BY created DESC",
        call.userId, call.now - longestStart, opponent);
    const auto mine = begun ? FindSide(call, *begun) : std::nullopt;
    answer.canceled = !mine || IsDecided(*mine);
    if (answer.canceled) return;
    answer.challenge = mine->challenge;
    // The query has just matched this opponentId to a stored row, so the side is there.
    answer.opponentChallenge = FindSide(call, mine->opponentId)->challenge;
}

void StartBot(Call& call, const StartBotChallenge::Request& request, StartBotChallenge::Response& answer) {
    const auto bot = Riders::Find(call.database, request.botId);
    answer.canceled = !bot;
    if (!bot) return;
    answer.botChallenge = bot->challenge;
    // An undecided match against the same bot is given again instead of a second one, so a lost
    // answer does no harm. MatchBot clears away those older than 60 seconds, so that a forgotten
    // one is not resumed.
    const auto known = call.database.Find<std::string>(
        "SELECT id FROM challenges WHERE userId = ? AND botId = ? ORDER BY created DESC", call.userId,
        request.botId);
    if (const auto side = known ? FindSide(call, *known) : std::nullopt; side && !IsDecided(*side)) {
        answer.challenge = side->challenge;
        return;
    }
    CheckMatches(call);
    // Developers can have shorter matches.
    const int seconds =
        call.isTrusted ? std::clamp(request.challengeSeconds, 1, challengeSeconds) : challengeSeconds;
    Side mine = MakeSide(call, call.userId, bot->challenge.levelId, seconds);
    mine.botId = request.botId;
    Store(call, mine);
    answer.challenge = mine.challenge;
}

// The level comes from the stored match and not from the request, so a run is judged by the track
// that the match was made for. The result is the run that StoreRun gets, and the owner is checked
// there.
UploadedRun TakeRun(Storage& storage, const UpdateChallenge::Request& request,
                    std::vector<ZarvoNet::ZNFile>& files) {
    const auto record = storage.Read([&](Database& database) {
        return database.Find<std::string>("SELECT record FROM challenges WHERE id = ?", request.challengeId);
    });
    if (!record) throw Refusal(ResponseStatus::FAILED, "There is no such match");
    return UploadedRun::Take(storage,
                             {.levelId = Engine::Json::Read<Challenge>(*record).levelId,
                              .time = request.time,
                              .distance = request.distance},
                             files);
}

void StoreRun(Call& call, const UpdateChallenge::Request& request, const UploadedRun& run,
              UpdateChallenge::Response& answer) {
    Side side = FindOwnSide(call, request.challengeId);
    Challenge& challenge = side.challenge;
    // A finish beats every distance. With 61.2 seconds stored, 60.8 is better, but a run without a
    // time is not, however far it came.
    const bool isBetter = run.time ? !challenge.finishTime || *run.time < *challenge.finishTime
                                   : !challenge.finishTime && run.distance > challenge.distance.value_or(0);
    if (!isBetter || challenge.status != Status::Active) return;
    answer.improvedScore = true;
    // A request without the upload is judged by its claim alone. If that would be an improvement,
    // the files are asked for and nothing is stored; the request with the upload is then judged
    // again by its run.
    if (!request.uploaded) return call.AskForFiles(answer);
    challenge.finishTime = run.time;
    challenge.distance = std::max(run.distance, challenge.distance.value_or(0));
    challenge.secondsUsed = request.secondsUsed;
    // Once a stored run has set this it stays set, even when a better run replaces that one.
    challenge.isCheating |= request.isCheating;
    challenge.blobKey = call.AddBlob(call.File("blob"));
    Store(call, side);
    EndAwaitingRun(call, side);
}

void Poll(Call& call, const PollChallenge::Request& request, PollChallenge::Response& answer) {
    const auto side = FindSide(call, request.challengeId);
    if (!side) throw Refusal(ResponseStatus::FAILED, "There is no such match");
    answer.challenge = side->challenge;
}

void ListSides(Call& call, const GetChallenges::Request& request, GetChallenges::Response& answer) {
    Call::CheckCount(request.slots.size(), "matches", 100);
    // Slot 0 is the newest match, so slots 0 and 2 give the newest and the third newest. The id in
    // the order keeps matches of the same moment from changing places between two queries. A slot
    // beyond the last match adds nothing.
    for (const int slot : request.slots)
        if (const auto id = call.database.Find<std::string>(
                "SELECT id FROM challenges WHERE userId = ? ORDER BY created DESC, id LIMIT 1 OFFSET ?",
                call.userId, slot))
            answer.challenges.push_back(FindSide(call, *id)->challenge);
}

// --- The result

// Gives up: his runs do not count, so that everybody who compares the two sides comes to the same result.
void GiveUp(Call& call, Side& side) {
    side.challenge.finishTime.reset();
    Reward(call, side, 1);
}

// Whoever ends his side while both could still race gives up, and the other one only has to reach the finish.
// Else the match is decided when the other one is done too, or has had time enough.
void Finish(Call& call, const FinishChallenge::Request& request, FinishChallenge::Response& answer) {
    Side mine = FindOwnSide(call, request.challengeId);
    auto other = FindSide(call, mine.opponentId);
    if (!other) throw Refusal(ResponseStatus::FAILED, "This match was against a bot");
    // For a match begun at T this is T + 240 seconds. While the other side is active, ending
    // before T + 120 is giving up, from T + 240 on the match is decided, and in between this side
    // waits: at T + 130 it is told 110 seconds.
    answer.timeoutDate = EndOf(other->challenge) + extraTime;
    const bool isOtherDone = other->challenge.status != Status::Active;
    if (IsDecided(mine)) {
        // The first answer was lost.
    } else if (!isOtherDone && call.now < EndOf(mine.challenge)) {
        GiveUp(call, mine);
    } else if (isOtherDone || call.now >= answer.timeoutDate) {
        const int comparison = mine.challenge.CompareTo(other->challenge);
        Reward(call, mine, comparison);
        // The other side gets the mirrored result in the same call, whether it has finished or run
        // out of time. If it gave up, it has been rewarded already and must not be booked twice.
        if (!IsDecided(*other)) Reward(call, *other, -comparison);
    } else {
        // The side is no longer active, so StoreRun takes no more runs. The result comes when the
        // other side finishes, or when this request is repeated after the time is up.
        mine.challenge.status = Status::Finished;
        Store(call, mine);
        answer.secondsToFinishLastRace = (answer.timeoutDate - call.now) / second;
    }
    answer.myChallenge = mine.challenge;
    answer.opponentChallenge = other->challenge;
    answer.raceCount = Leagues::Find(call.database, call.userId).matches;
}

// The bot's last run counts.
void FinishBot(Call& call, const FinishBotChallenge::Request& request, FinishBotChallenge::Response& answer) {
    Side mine = FindOwnSide(call, request.challengeId);
    const auto bot = Riders::Find(call.database, mine.botId);
    if (!bot) throw Refusal(ResponseStatus::FAILED, "This match was not against a bot");
    Challenge& theirs = answer.opponentChallenge;
    // The bot has no side in challenges; his is put together in the answer and no trophies are
    // booked for him.
    theirs.finishTime = bot->challenge.finishTimes.back();
    theirs.blobKey = bot->challenge.blobKeys.back();
    if (!IsDecided(mine)) {
        if (call.now < EndOf(mine.challenge))
            GiveUp(call, mine);
        else
            Reward(call, mine, mine.challenge.CompareTo(theirs));
    }
    // Compared anew, because GiveUp may have cleared the finish time, and a match decided earlier
    // has skipped the comparison above.
    const int comparison = mine.challenge.CompareTo(theirs);
    theirs.status = Status::Rewarded;
    theirs.trophiesBeforeChallenge = bot->challenge.trophies;
    theirs.trophiesWonOrLost = comparison < 0 ? trophiesForLoss : comparison > 0 ? trophiesForWin : 0;
    theirs.tierAfterChallenge = Leagues::TierOf(theirs.trophiesAfterChallenge());
    answer.myChallenge = mine.challenge;
    answer.myTierBeforeChallenge = Leagues::TierOf(mine.challenge.trophiesBeforeChallenge);
    answer.raceCount = Leagues::Find(call.database, call.userId).matches;
}

void FinishLesson(Call& call, const FinishOnboardingChallenge::Request& request,
                  FinishOnboardingChallenge::Response& answer) {
    if (request.raceIndex < 0 || request.raceIndex > 10)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The tutorial has no such match");
    const int gain = request.result < 0 ? trophiesForWin : 0;
    auto standing = Leagues::Find(call.database, call.userId);
    // The number of matches serves as progress through the tutorial. With 2 matches, a win in race
    // 2 books 10 trophies and sets 3; the same request again finds 3 above 2 and books nothing,
    // yet gets the same answer.
    if (standing.matches <= request.raceIndex) {  // else the answer was lost
        standing.trophies += gain;
        standing.matches = request.raceIndex + 1;
        Leagues::Set(call.database, call.userId, standing);
    }
    answer.myChallenge = {.status = Status::Rewarded,
                          .trophiesBeforeChallenge = standing.trophies - gain,
                          .trophiesWonOrLost = gain,
                          .tierAfterChallenge = Leagues::TierOf(standing.trophies),
                          .isTutorial = true};
    answer.opponentChallenge = {.status = Status::Rewarded, .tierAfterChallenge = 1, .isTutorial = true};
    answer.raceCount = request.raceIndex + 1;
}

// The other side may still ask for the result, and so may another device of the player. So a decided match
// stays for a while.
void DeleteOldMatches(Call& call) {
    call.database.Run("DELETE FROM challenges WHERE created < ?", call.now - keptFor);
}

void Delete(Call& call, const DeleteChallenge::Request& request, DeleteChallenge::Response& answer) {
    const auto mine = FindSide(call, request.challengeId);
    // This match itself is not removed here; the answer only says whether it is over for the
    // player. The one case answered with false is his own undecided match.
    answer.isDeleted = !mine || mine->userId != call.userId || IsDecided(*mine);
    DeleteOldMatches(call);
}

void DeleteBot(Call& call, const DeleteBotChallenge::Request& request, DeleteBotChallenge::Response& answer) {
    const auto mine = FindSide(call, request.challengeId);
    // Only an undecided bot match is removed, with no result booked. In a match between players
    // the other side still names this row, and Finish needs it.
    if (mine && mine->userId == call.userId && mine->botId != 0 && !IsDecided(*mine))
        call.database.Run("DELETE FROM challenges WHERE id = ?", request.challengeId);
    answer.isDeleted = true;
    DeleteOldMatches(call);
}

// --- Trophies

void GiveTrophies(Call& call, const GetTrophies::Request&, GetTrophies::Response& answer) {
    const int trophies = Leagues::Find(call.database, call.userId).trophies;
    answer.trophyCount = {trophies, Leagues::TierOf(trophies)};
    answer.tierTrophiesFloor = Leagues::Floors();
}

void GiveToModerator(Call& call, const AddTrophies::Request& request, AddTrophies::Response& answer) {
    auto standing = Leagues::Find(call.database, call.userId);
    // The inner clamp comes before the sum, so a huge amount cannot overflow it. With 30 trophies,
    // 2'000'000'000 becomes 100'000, the sum 100'030 and the outcome 100'000.
    standing.trophies =
        std::clamp(standing.trophies + std::clamp(request.trophyAmount, -mostGift, mostGift), 0, mostGift);
    Leagues::Set(call.database, call.userId, standing);
    answer.message = "You have " + std::to_string(standing.trophies) + " trophies";
}

void ListLeague(Call& call, const GetVersusLeaderboard::Request& request,
                GetVersusLeaderboard::Response& answer) {
    const auto rows = request.trophies < 0 ? Leagues::ListTop(call.database, request.tier)
                                           : Leagues::ListAround(call.database, request.tier,
                                                                 request.trophies, request.userId);
    // A row whose user is not found is left out and the others keep their ranks, so the list may
    // have gaps.
    for (const Leagues::Row& row : rows)
        if (auto user = call.FindUser(row.userId))
            answer.scores.push_back({row.rank, row.trophies, std::move(*user)});
}

}  // namespace

// The handlers added with Read only look things up, and each one here that writes is added with
// Change. UpdateChallenge brings a second function, TakeRun, whose result StoreRun takes as its
// run.
void AddVersusOperations(Operations& operations) {
    operations.Change<MatchmakeChallenge>(For::Players, Match);
    operations.Change<MatchmakeBotChallenge>(For::Players, MatchBot);
    operations.Change<CancelChallenge>(For::Players, Cancel);
    operations.Change<StartChallenge>(For::Players, Start);
    operations.Change<StartBotChallenge>(For::Players, StartBot);
    operations.Change<UpdateChallenge>(For::Players, StoreRun, TakeRun);
    operations.Read<PollChallenge>(For::Players, Poll);
    operations.Change<FinishChallenge>(For::Players, Finish);
    operations.Change<FinishBotChallenge>(For::Players, FinishBot);
    operations.Change<FinishOnboardingChallenge>(For::Players, FinishLesson);
    operations.Change<DeleteChallenge>(For::Players, Delete);
    operations.Change<DeleteBotChallenge>(For::Players, DeleteBot);
    operations.Read<GetChallenges>(For::Players, ListSides);
    operations.Change<AddTrophies>(For::Moderators, GiveToModerator);
    operations.Read<GetTrophies>(For::Players, GiveTrophies);
    operations.Read<GetVersusLeaderboard>(For::Everybody, ListLeague);
}

}  // namespace BackEnd
