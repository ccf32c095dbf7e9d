/*
 * Converts the server's raw event fields into dates, a time span and prizes; prizes and SetPrizes
 * are the two directions of one JSON text.
 */
#include "game/economy/RaceEvent.h"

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
    // Cleared first, so that an empty text removes the earlier prizes.
    parsedEventPrizes.clear();
    if (!json.empty()) Json::Read(json, parsedEventPrizes);
}
