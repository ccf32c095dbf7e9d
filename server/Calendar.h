#pragma once

#include "game/backend/RaceEvent.h"

#include <optional>
#include <string_view>

namespace BackEnd {

/// The race events, which follow each other for ever. Every week brings a jam, where everybody races as often
/// as he likes, and a cup with sessions and prizes. Moments are milliseconds since 1970 UTC.
namespace Calendar {

/// The events that are under way, the next ones, and those of the last weeks.
std::vector<RaceEvent> List(int64_t now);
/// None when there is no such event, or not yet.
std::optional<RaceEvent> Find(int64_t eventId, int64_t now);

bool IsUnderWay(const RaceEvent& event, int64_t now);
/// Whether a board of the event takes times; a little longer than it lasts, for races that have begun.
bool TakesTimes(const RaceEvent& event, int64_t now);

}  // namespace Calendar
}  // namespace BackEnd
