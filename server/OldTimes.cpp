/*
 * Looks again at recorded runs on tracks whose files have changed, and corrects or removes their
 * times on the boards. Review compares the state of each track with the one in riddenShapes and
 * hands those that differ to ReviewTrack. This gathers the runs in a read, works out their times
 * outside the database, and writes everything in one change. Boards of events that still take
 * times are corrected along with the track's own.
 */
#include "server/OldTimes.h"

#include "game/foundation/Packing.h"
#include "game/levels/RunRules.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"
#include "server/Calendar.h"
#include "server/GameData.h"

#include <algorithm>
#include <iterator>
#include <map>

namespace BackEnd::OldTimes {
namespace {

// The times of runs as the track is today, by their keys; none where nobody can ride them any more.
using TimesToday = std::map<std::string, std::optional<double>>;

// Only fetching the data happens within storage.Read; unpacking and checking the run do not hold
// it up. A missing blob, or a std::runtime_error on the way, means that no time is left.
std::optional<double> FindTime(Storage& storage, const RunRules& rules, const std::string& blobKey) {
    const auto data = storage.Read([&](Database& database) {
        return database.Find<std::string>("SELECT data FROM blobs WHERE key = ?", blobKey);
    });
    if (!data) return {};
    try {
        const Replay run(Utils::Packing::Unpack(*data), 0);
        rules.RequireRidden(run);
        return rules.FinishTimeOf(run);
    } catch (const std::runtime_error&) {
        return {};
    }
}

void Correct(Database& database, const std::string& boardId, const TimesToday& times) {
    Board board(database, boardId);
    for (const auto& [userId, time, blobKey] : database.Select<std::string, double, std::string>(
             "SELECT userId, time, blobKey FROM scores WHERE boardId = ?", boardId)) {
        const auto today = times.find(blobKey);
        // An optional without a time equals no number, so a run that is no longer possible gets
        // past this and is removed below.
        if (today == times.end() || today->second == time) continue;  // a new run has been looked at
        today->second ? board.SetTime(userId, *today->second, blobKey) : board.RemoveTime(userId);
    }
}

// What counts in an event of several tracks is the sum.
void SumAgain(Database& database, const RaceEvent& event) {
    // An event with a single track has no sum to correct.
    if (event.tracks.size() < 2) return;
    for (const std::string& overall : Board::ListOfLevel(database, event.GetOverallBoardId()))
        for (const std::string& userId :
             database.Select<std::string>("SELECT userId FROM scores WHERE boardId = ?", overall))
            Board(database, overall).SetSum(userId, event.GetAllTrackBoardIds());
}

// Takes the events by value, as it drops those without this track. That also makes sure that the
// search for the track's position below finds one.
void ReviewTrack(Storage& storage, const std::string& levelId, std::vector<RaceEvent> events) {
    std::erase_if(events, [&](const RaceEvent& event) { return !std::ranges::count(event.tracks, levelId); });
    std::vector<std::string> tracks{levelId};
    for (const RaceEvent& event : events)
        tracks.push_back(event.GetTrackBoardId(
            static_cast<size_t>(std::ranges::find(event.tracks, levelId) - event.tracks.begin())));

    std::vector<std::string> boards;
    // Keyed by run, so that one which counts on several boards is worked out once.
    TimesToday times;
    // An entry made by times[blobKey] has no time yet, which marks the run as still to be looked
    // at. Runs whose keys begin with "ghost-" get theirs from the track's own board, and that time
    // then holds on the event boards too.
    storage.Read([&](Database& database) {
        for (const std::string& track : tracks)
            std::ranges::copy(Board::ListOfLevel(database, track), std::back_inserter(boards));
        for (const std::string& board : boards)
            for (const std::string& blobKey :
                 database.Select<std::string>("SELECT DISTINCT blobKey FROM scores WHERE boardId = ?", board))
                times[blobKey];
        // The server's own riders have ridden there anew.
        for (const auto& [blobKey, time] : database.Select<std::string, double>(
                 "SELECT blobKey, time FROM scores WHERE boardId = ? AND blobKey LIKE 'ghost-%'", levelId))
            times[blobKey] = time;
    });
    std::optional<RunRules> rules;  // a track need not be read for a time without a run
    for (auto& [blobKey, time] : times) {
        // An entry without a run keeps no time here, so Correct takes it off the board.
        if (time || blobKey.empty()) continue;
        if (!rules) rules.emplace(GameData::ReadLevel(levelId));
        time = FindTime(storage, *rules, blobKey);
    }

    // Sums come after all boards are corrected, since they add up what stands there. The state is
    // noted last: if anything fails earlier, riddenShapes keeps the old one and the next Review
    // takes the track again.
    storage.Change([&](Database& database) {
        for (const std::string& board : boards) Correct(database, board, times);
        for (const RaceEvent& event : events) SumAgain(database, event);
        database.Run("INSERT OR REPLACE INTO riddenShapes (levelId, state) VALUES (?, ?)", levelId,
                     GameData::StateOf(GameData::FileOf(levelId)));
    });
}

}  // namespace

void Review(Storage& storage, int64_t now) {
    std::vector<RaceEvent> events = Calendar::List(now);
    std::erase_if(events, [&](const RaceEvent& event) { return !Calendar::TakesTimes(event, now); });
    for (const std::string& id : GameData::Levels()) {
        const auto state = storage.Read([&](Database& database) {
            return database.Find<std::string>("SELECT state FROM riddenShapes WHERE levelId = ?", id);
        });
        // A track that was never reviewed has no state, which differs from any text, so it is
        // reviewed too.
        if (state != GameData::StateOf(GameData::FileOf(id))) ReviewTrack(storage, id, events);
    }
}

}  // namespace BackEnd::OldTimes
