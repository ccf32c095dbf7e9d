#pragma once

#include "engine/core/DateTime.h"

namespace Engine {
class TimeZone;
}

/// The time of the server and the texts for times. What the server decides, such as when an offer ends, is
/// measured by its clock, not by the device's.
namespace Utils::TimeUtil {

using Engine::DateTime;
using Engine::TimeSpan;

// --- The server's clock

/// Takes the server's time from its latest answer.
void UpdateServerTime(const DateTime& time);
/// Whether an answer has told the time in this run.
bool hasServerTime();
/// The server's time now, in UTC; 1970-01-01 before the first answer.
DateTime serverTime();
/// The time in the latest answer; never before the first one.
DateTime serverTimeSample();

// --- The player's time zone

/// Chooses the zone for showing server times: the device's, kept for a day even when the device changes its
/// own.
void UpdateTimeZoneInfo();
const Engine::TimeZone& timeZoneInfo();
DateTime ToLocalTimeZone(const DateTime& utc);
/// The server's and the device's time now in that zone.
DateTime serverTimeLocal();
DateTime localTime();
/// "GMT+2" or "GMT-5": the whole hours that the device's clock is ahead of UTC.
std::string TimeZoneString();

// --- Calculations

/// Whether a moment is longer ago by the device's clock; one in the future counts as old.
bool IsOlderThanSeconds(const DateTime& eventTime, float seconds);
bool IsOlderThanTimeSpan(const DateTime& eventTime, TimeSpan timeSpan);
/// Between dates and the milliseconds since 1970-01-01 UTC that the server speaks.
DateTime ServerMillisToDateTime(int64_t msServer);
int64_t ToServerMillis(const DateTime& time);
/// The same moment as a date of the device's own time zone.
DateTime MillisecondsToLocalDate(int64_t milliseconds);
/// How long it takes until the clock next shows a time of day; zero when it shows it now.
TimeSpan TimeUntilTimeOfDay(const DateTime& now, TimeSpan timeOfDay);

// --- Texts

/// English names: "Sunday" for 0, "January" for 1.
std::string GetDayOfWeekName(int dayOfWeek);
std::string GetMonthName(int month);
std::string DayOfWeekName(const DateTime& time);
std::string MonthName(const DateTime& time);
/// The short date of the current culture.
std::string ToUIDate(const DateTime& time);
/// A countdown of the two largest units, such as 2D 5H, with the letters larger or smaller by `sizeDelta`.
/// Below an hour it shows the minutes alone, or with `showSeconds` minutes and seconds; never less than 1.
std::string ToUIString(TimeSpan span, int sizeDelta, bool showSeconds);
/// A countdown of the two largest units without those that are 0.
std::string ToStringCountdownDays(TimeSpan span);
/// "3 days": the largest unit alone.
std::string ToStringLargestOnly(TimeSpan span);
/// "3 days 2 minutes ": all units that are not 0.
std::string ToStringLogFriendly(TimeSpan span);
/// "2024-01-31T18.05.09"
std::string ToFilenameSafeString(const DateTime& time);

}  // namespace Utils::TimeUtil
