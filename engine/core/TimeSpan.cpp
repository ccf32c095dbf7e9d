/*
 * Converts spans from fractional numbers and to and from text. ToText and Parse share one format,
 * so a written span reads back as the same ticks. Parse lets a Reader eat the text from the front
 * and judges its validity once, at the end.
 */
#include "engine/core/TimeSpan.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace Engine {
namespace {

// Takes a text apart from its front. What does not fit ends the reading for good.
struct Reader {
    std::string_view text;
    bool isValid = true;

    bool Skip(char character) {
        const bool isThere = text.starts_with(character);
        if (isThere) text.remove_prefix(1);
        return isThere;
    }
    // A number of 1 to maxDigits digits that is below a limit.
    int64_t Number(size_t maxDigits, int64_t limit) {
        int64_t number = 0;
        size_t digits = 0;
        // Digits beyond maxDigits stay in the text, where the next Skip or the final check for an
        // empty rest stumbles over them.
        for (; !text.empty() && text[0] >= '0' && text[0] <= '9' && digits < maxDigits; ++digits) {
            number = number * 10 + (text[0] - '0');
            text.remove_prefix(1);
        }
        isValid = isValid && digits > 0 && number < limit;
        return number;
    }
};

}  // namespace

TimeSpan TimeSpan::FromDouble(double count, int64_t unit) {
    const double ticks = count * static_cast<double>(unit);
    if (std::isnan(ticks)) return {};
    // llround has no defined result outside 64 bits, so such values, infinities included, end at
    // the limits. Hours(1.5) passes with 54,000,000,000 ticks.
    if (std::abs(ticks) >= 0x1p63) return ticks < 0 ? minimum : maximum;
    return {std::llround(ticks)};
}

std::string TimeSpan::ToText() const {
    std::string text = ticks < 0 ? "-" : "";
    // The absolute value is taken part by part, since the smallest tick count has none. The sign
    // stands once in front: -90.5 seconds become "-00:01:30.5000000".
    if (days() != 0) text += std::to_string(std::abs(days())) + '.';
    char part[40];
    std::snprintf(part, sizeof part, "%02d:%02d:%02d", std::abs(hours()), std::abs(minutes()),
                  std::abs(seconds()));
    text += part;
    if (const int64_t fraction = std::abs(ticks % ticksPerSecond)) {
        std::snprintf(part, sizeof part, ".%07d", static_cast<int>(fraction));
        text += part;
    }
    return text;
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    Reader reader{text};
    const bool isNegative = reader.Skip('-');
    TimeSpan span;  // counted down, since the smallest span has no positive counterpart
    const auto subtract = [&span](int64_t count, int64_t unit) {
        span.ticks = Add(span.ticks, Multiply(-count, unit));
    };

    // The first number may be days or hours; what follows it decides. "5" is 5 days, "5:00" 5
    // hours, and "1.02:30" 1 day, 2 hours and 30 minutes.
    int64_t hours = reader.Number(8, INT64_MAX);
    if (reader.text.empty()) {
        subtract(hours, ticksPerDay);
    } else {
        if (reader.Skip('.')) {
            subtract(hours, ticksPerDay);
            hours = reader.Number(2, 24);
        }
        subtract(hours, ticksPerHour);
        reader.isValid = reader.isValid && hours < 24 && reader.Skip(':');
        subtract(reader.Number(2, 60), ticksPerMinute);
        if (reader.Skip(':')) {
            subtract(reader.Number(2, 60), ticksPerSecond);
            if (reader.Skip('.')) {
                const size_t digits = reader.text.size();
                int64_t fraction = reader.Number(7, ticksPerSecond);
                // Fills up to 7 digits: ".5" has 1 digit, so 5 is multiplied by 10 six times and
                // gives 5,000,000 ticks.
                for (size_t i = digits; i < 7; ++i) fraction *= 10;
                subtract(fraction, 1);
            }
        }
    }
    if (!reader.isValid || !reader.text.empty()) return {};
    return isNegative ? span : -span;
}

}  // namespace Engine
