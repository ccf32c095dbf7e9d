/*
 * Turns ticks into calendar fields, texts and packed numbers, and back. std::chrono does the
 * calendar, counting days from 1970, so Date and FromDate shift by unixEpochDay. Sums go through
 * operator+, which keeps them between the first moment and maximum. ParseIso uses ToIsoText as its
 * check.
 */
#include "engine/core/DateTime.h"

#include "engine/core/TimeZone.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

namespace Engine {
namespace {

using namespace std::chrono;

// 719162 days lie between 0001-01-01 and 1970-01-01.
constexpr int64_t unixEpochDay = DateTime::unixEpoch.ticks / TimeSpan::ticksPerDay;
constexpr int64_t ticksMask = (int64_t{1} << 62) - 1;

year_month_day Date(const DateTime& time) {
    return sys_days(days(time.ticks / TimeSpan::ticksPerDay - unixEpochDay));
}

}  // namespace

DateTime DateTime::ReadSystemTime() {
    using Ticks = duration<int64_t, std::ratio<1, TimeSpan::ticksPerSecond>>;
    return unixEpoch + TimeSpan{floor<Ticks>(system_clock::now().time_since_epoch()).count()};
}

DateTime DateTime::FromDate(int year, int month, int day, Kind kind) {
    const sys_days date =
        year_month_day(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                       std::chrono::day(static_cast<unsigned>(day)));
    // Adding to tick 0 brings in the clamp of operator+: a day in year 0 ends up at the first
    // moment.
    return DateTime{0, kind} +
           TimeSpan{(date.time_since_epoch().count() + unixEpochDay) * TimeSpan::ticksPerDay};
}

int DateTime::year() const {
    return static_cast<int>(Date(*this).year());
}

int DateTime::month() const {
    return static_cast<int>(static_cast<unsigned>(Date(*this).month()));
}

int DateTime::day() const {
    return static_cast<int>(static_cast<unsigned>(Date(*this).day()));
}

int DateTime::dayOfYear() const {
    return (*this - FromDate(year(), 1, 1)).days() + 1;
}

int DateTime::dayOfWeek() const {
    // Day 719162, 1970-01-01, gives 719163 % 7 = 4, a Thursday.
    return static_cast<int>((ticks / TimeSpan::ticksPerDay + 1) % 7);  // 0001-01-01 was a Monday
}

DateTime DateTime::ToLocal() const {
    if (kind == Kind::Local) return *this;
    return {TimeZone::Device().FromUtc(*this).ticks, Kind::Local};
}

DateTime DateTime::ToUtc() const {
    return kind == Kind::Utc ? *this : TimeZone::Device().ToUtc(*this);
}

std::string DateTime::ToText(std::string_view pattern) const {
    // For h, hour 0 gives 11 % 12 + 1 = 12, and hour 13 gives 24 % 12 + 1 = 1.
    const std::pair<char, int> numbers[] = {
        {'y', year()},   {'M', month()}, {'d', day()}, {'H', hour()}, {'h', (hour() + 11) % 12 + 1},
        {'m', minute()}, {'s', second()}};
    std::string text;
    for (size_t begin = 0, end; begin < pattern.size(); begin = end) {
        const char letter = pattern[begin];
        end = std::min(pattern.find_first_not_of(letter, begin), pattern.size());
        const size_t length = end - begin;
        const auto* const number = std::ranges::find(numbers, letter, &std::pair<char, int>::first);
        if (number != std::end(numbers)) {
            // Zeros fill up to the run's length, but digits are never cut: in May M writes 5 and
            // MM 05, while yy in 2024 writes the whole 2024.
            const std::string digits = std::to_string(number->second);
            if (digits.size() < length) text.append(length - digits.size(), '0');
            text += digits;
        } else if (letter == 't') {
            text += hour() < 12 ? "AM" : "PM";
        } else {
            text.append(length, letter);
        }
    }
    return text;
}

std::string DateTime::ToIsoText() const {
    if (kind == Kind::Local) return ToUtc().ToIsoText();
    return ToText("yyyy-MM-ddTHH:mm:ss") + (kind == Kind::Utc ? "Z" : "");
}

std::optional<DateTime> DateTime::ParseIso(std::string_view text) {
    int year, month, day, hour, minute, second;
    // Six numbers are enough here; wrong text after them, or a missing zero, shows in the
    // comparison at the end.
    if (std::sscanf(std::string(text).c_str(), "%4d-%2d-%2dT%2d:%2d:%2d", &year, &month, &day, &hour, &minute,
                    &second) != 6)
        return {};
    const int64_t seconds = (int64_t{hour} * 60 + minute) * 60 + second;
    // A day past the month's end rolls over: 2023-02-30 becomes 2 March, is written back
    // differently and gives nothing.
    const DateTime time = FromDate(year, month, day, text.ends_with('Z') ? Kind::Utc : Kind::Unspecified) +
                          TimeSpan{seconds * TimeSpan::ticksPerSecond};
    // Only what is written the same way again was a date in exactly this form.
    return time.ToIsoText() == text ? std::optional(time) : std::nullopt;
}

int64_t DateTime::ToNumber() const {
    // Ticks up to maximum stay below 2^62 and leave the two top bits free. A local time, kind 2,
    // sets the highest bit and so gives a negative number.
    return static_cast<int64_t>(static_cast<uint64_t>(kind) << 62) | ticks;
}

DateTime DateTime::FromNumber(int64_t number) {
    const auto kind = static_cast<uint64_t>(number) >> 62;
    // Ticks above maximum are cut to it, and 3, which is no kind, reads as Local.
    return {std::min(number & ticksMask, maximum.ticks), static_cast<Kind>(std::min<uint64_t>(kind, 2))};
}

DateTime DateTime::operator+(TimeSpan span) const {
    return {std::clamp((TimeSpan{ticks} + span).ticks, int64_t{0}, maximum.ticks), kind};
}

}  // namespace Engine
