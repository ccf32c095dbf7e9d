/*
 * Holds a length of time as one 64-bit tick count, from which all parts, totals and comparisons
 * are derived. The operators go through Add and Multiply, which stop at the limits where plain
 * signed arithmetic would overflow, and FromDouble does the same for fractional input.
 */
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A signed length of time in ticks of 100 ns. Arithmetic stops at the smallest and the largest span.
struct TimeSpan {
    static constexpr int64_t ticksPerMillisecond = 10'000;
    static constexpr int64_t ticksPerSecond = 1000 * ticksPerMillisecond;
    static constexpr int64_t ticksPerMinute = 60 * ticksPerSecond;
    static constexpr int64_t ticksPerHour = 60 * ticksPerMinute;
    static constexpr int64_t ticksPerDay = 24 * ticksPerHour;

    int64_t ticks = 0;

    // Only declared here, because the type is still incomplete inside its own braces; the values
    // follow below the struct.
    static const TimeSpan minimum;
    static const TimeSpan maximum;

    static TimeSpan Days(double days) { return FromDouble(days, ticksPerDay); }
    static TimeSpan Hours(double hours) { return FromDouble(hours, ticksPerHour); }
    static TimeSpan Minutes(double minutes) { return FromDouble(minutes, ticksPerMinute); }
    static TimeSpan Seconds(double seconds) { return FromDouble(seconds, ticksPerSecond); }
    // Takes whole numbers and so needs no rounding, unlike the factories above; it can also be
    // used in constant expressions.
    static constexpr TimeSpan Milliseconds(int64_t milliseconds) {
        return {Multiply(milliseconds, ticksPerMillisecond)};
    }

    /// The parts that the span is made of: 90 minutes have 1 hour and 30 minutes. All carry the span's sign.
    int days() const { return static_cast<int>(ticks / ticksPerDay); }
    // Division and remainder both round towards zero, which gives each part the span's sign: -90
    // minutes have -1 hour and -30 minutes.
    int hours() const { return static_cast<int>(ticks / ticksPerHour % 24); }
    int minutes() const { return static_cast<int>(ticks / ticksPerMinute % 60); }
    int seconds() const { return static_cast<int>(ticks / ticksPerSecond % 60); }
    int milliseconds() const { return static_cast<int>(ticks / ticksPerMillisecond % 1000); }

    /// The whole span in one unit: 90 minutes are 1.5 hours.
    double totalHours() const { return static_cast<double>(ticks) / ticksPerHour; }
    // The conversion comes before the division to keep the fraction. Beyond 2^53 ticks, about 28
    // years, a double no longer holds each tick.
    double totalMinutes() const { return static_cast<double>(ticks) / ticksPerMinute; }
    double totalSeconds() const { return static_cast<double>(ticks) / ticksPerSecond; }

    /// "[-][d.]hh:mm:ss[.fffffff]"; Parse also reads "[-][d.]hh:mm", and a number alone as days.
    std::string ToText() const;
    // Gives nothing when any part of the text does not fit; a span too long for the ticks becomes
    // the limit instead.
    static std::optional<TimeSpan> Parse(std::string_view text);

    constexpr TimeSpan operator+(TimeSpan other) const { return {Add(ticks, other.ticks)}; }
    constexpr TimeSpan operator-(TimeSpan other) const { return *this + -other; }
    // The smallest count has no positive counterpart, so it turns into the largest; negated once
    // more, that is one tick above the smallest.
    constexpr TimeSpan operator-() const { return {ticks == INT64_MIN ? INT64_MAX : -ticks}; }
    TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }
    auto operator<=>(const TimeSpan&) const = default;

private:
    static TimeSpan FromDouble(double count, int64_t unit);
    // A sum overflows only when both numbers have the same sign, so the sign of the first tells
    // which limit was passed.
    static constexpr int64_t Add(int64_t a, int64_t b) {
        int64_t sum = 0;
        return __builtin_add_overflow(a, b, &sum) ? (a < 0 ? INT64_MIN : INT64_MAX) : sum;
    }
    static constexpr int64_t Multiply(int64_t a, int64_t b) {
        int64_t product = 0;
        // Different signs mean that the true product lies below the range, equal signs above it.
        // Zero does not get here, as it cannot overflow.
        return __builtin_mul_overflow(a, b, &product) ? ((a < 0) != (b < 0) ? INT64_MIN : INT64_MAX)
                                                      : product;
    }
};

inline constexpr TimeSpan TimeSpan::minimum{INT64_MIN};
inline constexpr TimeSpan TimeSpan::maximum{INT64_MAX};

}  // namespace Engine
