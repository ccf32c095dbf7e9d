#include "server/OldTimes.h"

#include "game/foundation/Packing.h"
#include "game/levels/RunRules.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/Rides.h"

#include <algorithm>
#include <iterator>
#include <map>

namespace BackEnd::OldTimes {
namespace {

// A run on the track as it is today.
struct RunToday {
    std::optional<double> time;  // none when nobody can ride it any more
    Rides::Ride ride;
};
using RunsToday = std::map<std::string, RunToday>;  // by their keys

void Measure(Storage& storage, const RunRules& rules, const std::string& levelId, const std::string& blobKey,
             RunToday& today) {
    const auto data = storage.Read([&](Database& database) {
        return database.Find<std::string>("SELECT data FROM blobs WHERE key = ?", blobKey);
    });
    if (!data) return;
    try {
        const Replay run(Utils::Packing::Unpack(*data), 0);
        rules.RequireRidden(run);
        today.time = rules.FinishTimeOf(run);
        Rides::Ride ride = Rides::Of(run, rules.finish(), *today.time);
        ride.levelId = levelId;
        ride.userId = today.ride.userId;
        today.ride = std::move(ride);
    } catch (const std::runtime_error&) {
        // It has no time there.
    }
}

void Correct(Database& database, const std::string& boardId, const RunsToday& runs) {
    Board board(database, boardId);
    for (const auto& [userId, time, blobKey] : database.Select<std::string, double, std::string>(
             "SELECT userId, time, blobKey FROM scores WHERE boardId = ?", boardId)) {
        const auto run = runs.find(blobKey);
        if (run == runs.end() || run->second.time == time) continue;  // a new run has been looked at
        run->second.time ? board.SetTime(userId, *run->second.time, blobKey) : board.RemoveTime(userId);
    }
}

// What counts in an event of several tracks is the sum.
void SumAgain(Database& database, const RaceEvent& event) {
    if (event.tracks.size() < 2) return;
    for (const std::string& overall : Board::ListOfLevel(database, event.GetOverallBoardId()))
        for (const std::string& userId :
             database.Select<std::string>("SELECT userId FROM scores WHERE boardId = ?", overall))
            Board(database, overall).SetSum(userId, event.GetAllTrackBoardIds());
}

void ReviewTrack(Storage& storage, const std::string& levelId, std::vector<RaceEvent> events) {
    std::erase_if(events, [&](const RaceEvent& event) { return !std::ranges::count(event.tracks, levelId); });
    std::vector<std::string> tracks{levelId};
    for (const RaceEvent& event : events)
        tracks.push_back(event.GetTrackBoardId(
            static_cast<size_t>(std::ranges::find(event.tracks, levelId) - event.tracks.begin())));

    std::vector<std::string> boards;
    RunsToday runs;
    int64_t lastRide = 0;  // that has been looked at
    storage.Read([&](Database& database) {
        for (const std::string& track : tracks)
            std::ranges::copy(Board::ListOfLevel(database, track), std::back_inserter(boards));
        for (const std::string& board : boards)
            for (const auto& [userId, blobKey] : database.Select<std::string, std::string>(
                     "SELECT userId, blobKey FROM scores WHERE boardId = ?", board))
                runs[blobKey].ride.userId = userId;
        lastRide = *database.Find<int64_t>("SELECT ifnull(max(rowid), 0) FROM rides");
        // The server's own riders have ridden there anew.
        for (const auto& [blobKey, time] : database.Select<std::string, double>(
                 "SELECT blobKey, time FROM scores WHERE boardId = ? AND blobKey LIKE 'ghost-%'", levelId))
            runs[blobKey].time = time;
    });
    std::optional<RunRules> rules;  // a track need not be read for a time without a run
    for (auto& [blobKey, run] : runs) {
        if (run.time || blobKey.empty()) continue;
        if (!rules) rules.emplace(GameData::ReadLevel(levelId));
        Measure(storage, *rules, levelId, blobKey, run);
    }

    storage.Change([&](Database& database) {
        for (const std::string& board : boards) Correct(database, board, runs);
        database.Run("DELETE FROM rides WHERE levelId = ? AND userId <> '' AND rowid <= ?", levelId,
                     lastRide);
        for (const auto& [blobKey, run] : runs) Rides::Keep(database, run.ride);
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
        if (state != GameData::StateOf(GameData::FileOf(id))) ReviewTrack(storage, id, events);
    }
}

}  // namespace BackEnd::OldTimes
