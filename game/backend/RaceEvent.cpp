/*
 * Works out times, remaining sessions, board ids and prizes from the raw fields of an event.
 * Callers pass in the time, so nothing here reads a clock. Prizes go out and come in as JSON text
 * through prizes and SetPrizes, while GetPrizesForRank uses the parsed list.
 */
#include "game/backend/RaceEvent.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/foundation/TimeUtil.h"

using Engine::DateTime;
using Engine::TimeSpan;

namespace Json = Engine::Json;

DateTime RaceEvent::startDateTime() const {
    return Utils::TimeUtil::ServerMillisToDateTime(startDate);
}

DateTime RaceEvent::endDateTime() const {
    return Utils::TimeUtil::ServerMillisToDateTime(endDate);
}

TimeSpan RaceEvent::sessionFreeDailyTimeSpan() const {
    return TimeSpan::Parse(sessionFreeDailyTime).value_or(TimeSpan::Minutes(13.5));
}

std::string RaceEvent::prizes() const {
    return Json::Write(parsedEventPrizes, Json::Dialect::Wire);
}

void RaceEvent::SetPrizes(const std::string& json) {
    parsedEventPrizes.clear();
    try {
        if (!json.empty()) Json::Read(json, parsedEventPrizes);
    } catch (const Engine::FormatError& error) {  // which is no reason to lose the other events
        // Reading may have filled part of the list before it failed, so that part is dropped.
        parsedEventPrizes.clear();
        Engine::Log::Warning("The prizes of an event cannot be read: " + std::string(error.what()));
    }
}

// Both bounds are exclusive, and so is the one in HasEnded: at the very moment of the end an event
// is neither active nor ended.
bool RaceEvent::IsActive(const DateTime& now) const {
    return startDateTime() < now && now < endDateTime();
}

bool RaceEvent::HasEnded(const DateTime& now) const {
    return now > endDateTime();
}

TimeSpan RaceEvent::TimeUntilFreeSessions(const DateTime& now) const {
    return Utils::TimeUtil::TimeUntilTimeOfDay(now, sessionFreeDailyTimeSpan());
}

int RaceEvent::GetSessions(size_t trackIndex) const {
    constexpr int asManyAsHeLikes = 9999;
    if (isJamEvent()) return asManyAsHeLikes;
    // A track that a list does not reach yet has none in it.
    const auto count = [&](const std::vector<int>& sessions) {
        return trackIndex < sessions.size() ? sessions[trackIndex] : 0;
    };
    // With earned {3, 2}, bought {1} and used {2, 2}, track 0 has 3 + 1 - 2 = 2 left and track 1
    // has 2 + 0 - 2 = 0.
    return count(userStats.earnedSessions) + count(userStats.boughtSessions) - count(userStats.usedSessions);
}

// Event 7 and track "a" give "event7|a". An index beyond the list throws std::out_of_range.
std::string RaceEvent::GetTrackBoardId(size_t trackIndex) const {
    return "event" + std::to_string(id) + '|' + tracks.at(trackIndex);
}

std::vector<std::string> RaceEvent::GetAllTrackBoardIds() const {
    std::vector<std::string> ids;
    while (ids.size() < tracks.size()) ids.push_back(GetTrackBoardId(ids.size()));
    return ids;
}

std::string RaceEvent::GetOverallBoardId() const {
    return "event" + std::to_string(id) + "|overall";
}

// With a single track its own board decides; with several, or none, the overall one does.
std::string RaceEvent::GetPrizesBoardId() const {
    return tracks.size() == 1 ? GetTrackBoardId(0) : GetOverallBoardId();
}

// positionMin plays no part here: with prizes up to positions 1, 3 and 10, rank 2 gets the last
// two.
std::vector<ZarvoNet::API::Qrux::EventPrize> RaceEvent::GetPrizesForRank(int64_t playerRank) const {
    std::vector<ZarvoNet::API::Qrux::EventPrize> prizes;
    for (const auto& prize : parsedEventPrizes)
        if (playerRank >= 1 && playerRank <= prize.positionMax) prizes.push_back(prize);
    return prizes;
}
