/*
 * Keeps the latest time from the server with the real time at which it arrived, and works out the
 * server's present time from the two. The player's time zone builds on that: it comes from the
 * preferences while it is fresh enough, else from the device, and ToLocalTimeZone applies it. The
 * calculations and texts below use none of this state.
 */
#include "game/foundation/TimeUtil.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/core/TimeZone.h"
#include "engine/data/Format.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace Utils::TimeUtil {
namespace {

using Engine::Format;
using Engine::TimeZone;

// The sample and its real time mean something only once hasServerTime is set.
struct State {
    bool hasServerTime = false;
    DateTime sample;
    double sampledAt = 0;  // real time in seconds

    std::optional<TimeZone> zone;
    // Set when the zone was chosen with the server's time known; until then UpdateTimeZoneInfo
    // chooses anew at each call.
    bool isZoneSettled = false;
};

Engine::PerRun<State> state;

const Engine::Clock& Clock() {
    return Engine::Application::Current().clock;
}

// 1601-01-01: the preferences count their ticks from there.
constexpr DateTime fileTimeStart{504'911'232'000'000'000, DateTime::Kind::Utc};

// The zone that was chosen earlier, when it can still be used.
std::optional<TimeZone> StoredTimeZone() {
    const Engine::Preferences& preferences = Engine::Application::Current().preferences;
    const std::string updated = preferences.GetText("TimeZoneInfoLastUpdated");
    TimeSpan chosenAt;
    // A text without a number raises no error and leaves chosenAt as it is.
    std::from_chars(updated.data(), updated.data() + updated.size(), chosenAt.ticks);
    const TimeSpan age = serverTime() - (fileTimeStart + chosenAt);
    // Without the server's time the age means nothing, so the stored zone is taken however old it
    // is. A zone stored at that stage is dated 1970 and thus counts as too old after the first
    // answer.
    if (hasServerTime() && age > TimeSpan::Days(1)) return {};
    return TimeZone::Parse(preferences.GetText("TimeZoneInfo"));
}

// Only the letters of the unit change their size; the number keeps that of the text around it.
std::string WithUnit(int number, const char* unit, int sizeDelta) {
    return Format("{0}<size={1}>{2}</size>", number, sizeDelta, unit);
}

// Pairs a name with the method that reads this part of a span, so that loops can treat all units
// alike.
struct Unit {
    const char* name;
    int (TimeSpan::*count)() const;
};

// The order from large to small matters: ToStringLargestOnly stops at the first unit that counts,
// and ToStringLogFriendly writes no blank after the last entry.
constexpr std::array<Unit, 5> units{{{"days", &TimeSpan::days},
                                     {"hours", &TimeSpan::hours},
                                     {"minutes", &TimeSpan::minutes},
                                     {"seconds", &TimeSpan::seconds},
                                     {"milliseconds", &TimeSpan::milliseconds}}};

}  // namespace

void UpdateServerTime(const DateTime& time) {
    state->sample = time;
    state->sampledAt = Clock().realTime();
    state->hasServerTime = true;
}

bool hasServerTime() {
    return state->hasServerTime;
}

DateTime serverTime() {
    if (!hasServerTime()) return DateTime::unixEpoch;
    // An answer of 12:00:00 that came at second 40 gives 12:00:30 at second 70.
    return state->sample + TimeSpan::Seconds(Clock().realTime() - state->sampledAt);
}

DateTime serverTimeSample() {
    return state->sample;
}

void UpdateTimeZoneInfo() {
    if (state->isZoneSettled) return;
    // Read before the zone is chosen: a choice without the server's time stays open and can be
    // made again later.
    state->isZoneSettled = hasServerTime();
    state->zone = StoredTimeZone();
    if (state->zone) return;

    state->zone = TimeZone::Device();
    Engine::Preferences& preferences = Engine::Application::Current().preferences;
    preferences.SetText("TimeZoneInfo", state->zone->ToText());
    // Dated by the server's clock, the same one by which StoredTimeZone measures the age.
    preferences.SetText("TimeZoneInfoLastUpdated", std::to_string((serverTime() - fileTimeStart).ticks));
    preferences.Save();
}

// Chooses a zone only when there is none, so one from before the first answer stays until
// UpdateTimeZoneInfo is called again. That call may overwrite the zone to which the reference
// leads.
const TimeZone& timeZoneInfo() {
    if (!state->zone) UpdateTimeZoneInfo();
    return *state->zone;
}

DateTime ToLocalTimeZone(const DateTime& utc) {
    return timeZoneInfo().FromUtc(utc);
}

DateTime serverTimeLocal() {
    return ToLocalTimeZone(serverTime());
}

DateTime localTime() {
    return ToLocalTimeZone(Clock().utcNow());
}

std::string TimeZoneString() {
    // Asks the device and not the kept zone, so it can differ from timeZoneInfo(). Minutes are
    // dropped: 5:30 ahead gives "GMT+5".
    const int hours = TimeZone::Device().Offset(Clock().utcNow()).hours();
    return (hours < 0 ? "GMT" : "GMT+") + std::to_string(hours);
}

bool IsOlderThanSeconds(const DateTime& eventTime, float seconds) {
    return IsOlderThanTimeSpan(eventTime, TimeSpan::Seconds(seconds));
}

bool IsOlderThanTimeSpan(const DateTime& eventTime, TimeSpan timeSpan) {
    const DateTime now = Clock().utcNow();
    // A moment exactly `timeSpan` ago is not older yet.
    return now > eventTime + timeSpan || now < eventTime;
}

DateTime ServerMillisToDateTime(int64_t msServer) {
    return DateTime::unixEpoch + TimeSpan::Milliseconds(msServer);
}

int64_t ToServerMillis(const DateTime& time) {
    return (time - DateTime::unixEpoch).ticks / TimeSpan::ticksPerMillisecond;
}

DateTime MillisecondsToLocalDate(int64_t milliseconds) {
    return ServerMillisToDateTime(milliseconds).ToLocal();
}

TimeSpan TimeUntilTimeOfDay(const DateTime& now, TimeSpan timeOfDay) {
    const TimeSpan left = timeOfDay - now.timeOfDay();
    // From 22:00 to 6:00 the difference is -16 hours; a day more makes it 8.
    return left < TimeSpan() ? left + TimeSpan::Days(1) : left;
}

// The number is used as an index as it is, so it must be from 0 to 6.
std::string GetDayOfWeekName(int dayOfWeek) {
    static constexpr const char* names[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                            "Thursday", "Friday", "Saturday"};
    return names[dayOfWeek];
}

// The month must be from 1 to 12.
std::string GetMonthName(int month) {
    static constexpr const char* names[] = {"January",   "February", "March",    "April",
                                            "May",       "June",     "July",     "August",
                                            "September", "October",  "November", "December"};
    return names[month - 1];
}

std::string DayOfWeekName(const DateTime& time) {
    return GetDayOfWeekName(time.dayOfWeek());
}

std::string MonthName(const DateTime& time) {
    return GetMonthName(time.month());
}

std::string ToUIDate(const DateTime& time) {
    return time.ToText(Engine::Culture::Current().shortDate);
}

std::string ToUIString(TimeSpan span, int sizeDelta, bool showSeconds) {
    const auto pair = [sizeDelta](int large, const char* largeUnit, int small, const char* smallUnit) {
        return WithUnit(large, largeUnit, sizeDelta) + ' ' + WithUnit(small, smallUnit, sizeDelta);
    };
    // Each unit counts only what the larger one leaves: 26 hours are 1D 2H.
    if (span.days() >= 1) return pair(span.days(), "D", span.hours(), "H");
    if (span.hours() >= 1) return pair(span.hours(), "H", span.minutes(), "M");
    if (!showSeconds) return WithUnit(std::max(span.minutes(), 1), "M", sizeDelta);
    if (span.minutes() < 1) return WithUnit(std::max(span.seconds(), 1), "S", sizeDelta);
    return pair(span.minutes(), "M", span.seconds(), "S");
}

std::string ToStringCountdownDays(TimeSpan span) {
    constexpr int sizeDelta = -16;
    const auto pair = [](int large, const char* largeUnit, int small, const char* smallUnit) {
        const std::string text = WithUnit(large, largeUnit, sizeDelta);
        // A smaller unit of 0 is left out: exactly 2 hours give 2H, where ToUIString writes 2H 0M.
        return small > 0 ? text + ' ' + WithUnit(small, smallUnit, sizeDelta) : text;
    };
    if (span.days() >= 1) return pair(span.days(), "D", span.hours(), "H");
    if (span.hours() >= 1) return pair(span.hours(), "H", span.minutes(), "M");
    return WithUnit(std::max(span.minutes(), 1), "M", sizeDelta);
}

std::string ToStringLargestOnly(TimeSpan span) {
    for (const Unit& unit : units)
        if (const int count = (span.*unit.count)(); count >= 1)
            return std::to_string(count) + ' ' + unit.name;
    // Reached when no unit counts at least 1, as for an empty span.
    return std::to_string(span.ticks) + " ticks";
}

std::string ToStringLogFriendly(TimeSpan span) {
    std::string text;
    for (const Unit& unit : units)
        if (const int count = (span.*unit.count)(); count > 0)
            text += std::to_string(count) + ' ' + unit.name + (&unit == &units.back() ? "" : " ");
    return text;
}

std::string ToFilenameSafeString(const DateTime& time) {
    // Dots stand in for the colons of the time, which Windows does not allow in file names.
    return time.ToText("yyyy-MM-ddTHH.mm.ss");
}

}  // namespace Utils::TimeUtil
