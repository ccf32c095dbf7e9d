#pragma once

#include "engine/core/TimeSpan.h"

namespace Engine {

/// A date with a time of day, in ticks of 100 ns since 0001-01-01. That first moment, which a new DateTime
/// holds, stands for "never". Comparing looks at the ticks alone, not at the kind.
struct DateTime {
    enum class Kind { Unspecified, Utc, Local };

    int64_t ticks = 0;
    Kind kind = Kind::Unspecified;

    static const DateTime maximum;    ///< the end of the year 9999
    static const DateTime unixEpoch;  ///< 1970-01-01 UTC

    /// The clock of the machine. Only the program's own Clock asks it: everybody else takes the time from
    /// there.
    static DateTime ReadSystemTime();

    static DateTime FromDate(int year, int month, int day, Kind kind = Kind::Utc);

    int year() const;
    int month() const;  ///< 1 to 12
    int day() const;    ///< 1 to 31
    int hour() const { return timeOfDay().hours(); }
    int minute() const { return timeOfDay().minutes(); }
    int second() const { return timeOfDay().seconds(); }
    int dayOfYear() const;  ///< 1 to 366
    int dayOfWeek() const;  ///< 0 is Sunday
    DateTime date() const { return {ticks - ticks % TimeSpan::ticksPerDay, kind}; }
    TimeSpan timeOfDay() const { return {ticks % TimeSpan::ticksPerDay}; }

    /// The same moment on the clocks of the device's time zone, and back. An unspecified time counts as UTC
    /// for the one and as local for the other.
    DateTime ToLocal() const;
    DateTime ToUtc() const;

    /// Writes the date by a pattern: runs of y M d H h m s stand for numbers with at least as many digits (h
    /// for hours up to 12), tt for AM or PM, everything else for itself.
    std::string ToText(std::string_view pattern) const;

    /// "yyyy-MM-ddTHH:mm:ss", followed by "Z" for UTC; a local time is written as UTC.
    std::string ToIsoText() const;
    static std::optional<DateTime> ParseIso(std::string_view text);

    /// One number for the ticks and, in the two top bits, the kind.
    int64_t ToNumber() const;
    static DateTime FromNumber(int64_t number);

    /// Results stop at the first and at the last moment.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(const DateTime& other) const { return {ticks - other.ticks}; }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }
    auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
};

inline constexpr DateTime DateTime::maximum{3'155'378'975'999'999'999};
inline constexpr DateTime DateTime::unixEpoch{621'355'968'000'000'000, Kind::Utc};

}  // namespace Engine
