/*
 * Lists the race events, lets players enter them and spends their sessions when they start races.
 * What a player has earned is kept in eventPlayers, what he has used on each track in eventRaces,
 * and the names of sessions already paid for in eventSessions. FindStats joins the first two into
 * the counts that the answers carry. Entering can add sessions once a day, and StartRace takes one
 * from a track as long as fewer are used than earned.
 */
#include "game/backend/api/Events.h"

#include "server/Board.h"
#include "server/Calendar.h"
#include "server/Operations.h"
#include "server/Riders.h"

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux::Events;
using For = Operations::For;

constexpr int sessionsADay = 3;  // on each track

// The earned sessions are one number for the whole event and hold for each track, while the used
// ones are counted by track. With three tracks, 6 earned and a row for track 1 with 2 used, the
// result is earned 6, 6, 6 and used 0, 2, 0. A player without rows gets zeros.
RaceEvent::UserStats FindStats(Call& call, const RaceEvent& event) {
    const auto [lastEarned, earned] =
        call.database
            .Find<int64_t, int>(
                "SELECT lastEarned, earned FROM eventPlayers WHERE userId = ? AND eventId = ?", call.userId,
                event.id)
            .value_or(std::tuple(int64_t{0}, 0));
    RaceEvent::UserStats stats{.lastEarnedSessionTime = lastEarned};
    stats.earnedSessions.assign(event.tracks.size(), earned);
    stats.boughtSessions.assign(event.tracks.size(), 0);
    stats.usedSessions.assign(event.tracks.size(), 0);
    // Tracks without a row stay at zero. A stored track number beyond the event's tracks is
    // skipped, as it would write past the end of the list.
    for (const auto& [track, used] : call.database.Select<size_t, int>(
             "SELECT track, used FROM eventRaces WHERE userId = ? AND eventId = ?", call.userId, event.id))
        if (track < event.tracks.size()) stats.usedSessions[track] = used;
    return stats;
}

// An event that is already over passes here. Callers for whom that matters ask
// Calendar::IsUnderWay themselves.
RaceEvent FindEvent(Call& call, int64_t id) {
    const auto event = Calendar::Find(id, call.now);
    if (!event || event->startDate > call.now)
        throw Refusal(ResponseStatus::FAILED, "This event has not begun");
    return *event;
}

// A cup stays on a player's list until he has fetched what he won there, however long it has been over.
void AddUnclaimedCups(Call& call, std::vector<RaceEvent>& events) {
    // The field holds a JSON object whose keys are the ids of claimed events. Keys are text, so
    // the id is cast before it is compared. Text that is no valid JSON counts as an empty object,
    // because json_each would make the whole query fail.
    const auto unclaimed = call.database.Select<int64_t>(
        "SELECT eventId FROM eventPlayers WHERE userId = ? AND eventId < ? AND CAST(eventId AS TEXT) NOT IN "
        "(SELECT json_each.key FROM fields, json_each(iif(json_valid(fields.value), fields.value, '{}')) "
        "WHERE fields.userId = eventPlayers.userId AND fields.id = 'RaceEvents+claimedEventPrizes')",
        call.userId, events.front().id);
    for (const int64_t id : unclaimed) {
        const auto cup = Calendar::Find(id, call.now);
        // Having taken part is not enough: without a prize for the player's rank there is nothing
        // to fetch, and the cup stays off the list.
        const int64_t rank = Board(call.database, cup->GetPrizesBoardId()).FindSharedPlace(call.userId).rank;
        if (!cup->GetPrizesForRank(rank).empty()) events.push_back(*cup);
    }
}

void ListEvents(Call& call, const GetRaceEvents::Request&, GetRaceEvents::Response& answer) {
    answer.raceEvents = Calendar::List(call.now);
    // This comes before the loop, so that the added cups get the player's counts too.
    AddUnclaimedCups(call, answer.raceEvents);
    for (RaceEvent& event : answer.raceEvents) event.userStats = FindStats(call, event);
}

void Enter(Call& call, const EnterRaceEvent::Request& request, EnterRaceEvent::Response& answer) {
    const RaceEvent event = FindEvent(call, request.eventId);
    Riders::Enter(call.database, event);
    // Numbers the days, which begin at the event's own hour and not at midnight. If that hour is
    // 6:00, then 5:00 on day 10 gives (245 - 6) / 24 = 9 and 7:00 gives (247 - 6) / 24 = 10, so a
    // player can earn again from 6:00 on.
    const auto dayOf = [&](int64_t time) {
        constexpr int64_t day = 24 * 3600 * 1000;
        return (time - event.sessionFreeDailyTimeSpan().ticks / Engine::TimeSpan::ticksPerMillisecond) / day;
    };
    answer.userStats = FindStats(call, event);
    // Who has never earned has the time 0, which lies on a day long past, so his first entry goes
    // on to the insertion.
    if (event.unlimitedSessions || !Calendar::IsUnderWay(event, call.now) ||
        dayOf(answer.userStats.lastEarnedSessionTime) == dayOf(call.now))
        return;
    // Sessions that were not used are kept: entering on a second day makes 3 + 3 = 6.
    call.database.Run(
        "INSERT INTO eventPlayers (userId, eventId, lastEarned, earned) VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET lastEarned = excluded.lastEarned, earned = earned + excluded.earned",
        call.userId, event.id, call.now, sessionsADay);
    // The counts read above are out of date after the insertion.
    answer.userStats = FindStats(call, event);
}

// Tells whether this very start was already granted. Without a name a repeated request cannot be
// recognized and counts as a new one.
bool HasBegun(Call& call, const StartEventRace::Request& request) {
    if (request.session.empty()) return false;
    Call::CheckText(request.session, "The session's name");
    return call.database
        .Find<int>("SELECT 1 FROM eventSessions WHERE userId = ? AND eventId = ? AND track = ? AND name = ?",
                   call.userId, request.eventId, request.trackIndex, request.session)
        .has_value();
}

void StartRace(Call& call, const StartEventRace::Request& request, StartEventRace::Response& answer) {
    const RaceEvent event = FindEvent(call, request.eventId);
    if (!Calendar::IsUnderWay(event, call.now)) throw Refusal(ResponseStatus::FAILED, "This event is over");
    // A negative index turns into a huge number here, so the one comparison below refuses it as
    // well. It has to come before the lists are indexed by track.
    const auto track = static_cast<size_t>(request.trackIndex);
    if (track >= event.tracks.size())
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The event has no such track");
    answer.userStats = FindStats(call, event);
    if (HasBegun(call, request)) {  // the first answer was lost
        answer.canStartRace = true;
        return;
    }
    // A reference, so that the increment in the insertion below also changes the count in the
    // answer.
    int& used = answer.userStats.usedSessions[track];
    // With 3 earned and 2 used the race may start and used becomes 3; the next request is refused
    // by canStartRace, not by an error.
    answer.canStartRace = event.unlimitedSessions || used < answer.userStats.earnedSessions[track];
    if (event.unlimitedSessions || !answer.canStartRace) return;
    call.database.Run(
        "INSERT INTO eventRaces (userId, eventId, track, used) VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET used = excluded.used",
        call.userId, event.id, track, ++used);
    // HasBegun looks for this row, so a repeated request is granted without using another session.
    if (!request.session.empty())
        call.database.Run("INSERT INTO eventSessions (userId, eventId, track, name) VALUES (?, ?, ?, ?)",
                          call.userId, event.id, track, request.session);
}

}  // namespace

void AddEventOperations(Operations& operations) {
    operations.Read<GetRaceEvents>(For::Everybody, ListEvents);
    operations.Change<EnterRaceEvent>(For::Players, Enter);
    operations.Change<StartEventRace>(For::Players, StartRace);
}

}  // namespace BackEnd
