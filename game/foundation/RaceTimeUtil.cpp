/*
 * Checks race times against their limits and turns seconds into text. A time is first cut to whole
 * milliseconds and then split by integer division, so that minutes, seconds and milliseconds come
 * from one number. The formatting functions with an optional time test it first; the fast ones
 * clamp it instead and write the digits straight into the caller's text. Gaps skip the
 * milliseconds and are formatted from the difference itself.
 */
#include "game/foundation/RaceTimeUtil.h"

#include "engine/data/Format.h"
#include "engine/math/Scalar.h"
#include "game/foundation/ColorScheme.h"

#include <algorithm>
#include <cmath>

namespace Utils::RaceTimeUtil {
namespace {

int ToMilliseconds(float time) {
    return Engine::Truncate(time * 1000);
}

// Fills the places from the right: 7 in two places becomes "07", and digits that find no place are
// dropped. The number must not be negative, which is why the callers clamp it.
void WriteDigits(char* begin, char* end, int number) {
    for (; end > begin; number /= 10) *--end = static_cast<char>('0' + number % 10);
}

// Writes the first five characters in place, so the caller must have resized the text before.
void WriteClock(int milliseconds, std::string& output) {
    WriteDigits(&output[0], &output[2], milliseconds / 60000);
    output[2] = ':';
    WriteDigits(&output[3], &output[5], milliseconds / 1000 % 60);
}

// 99:59.999, the last time whose minutes fit into two digits.
constexpr int lastOnClock = 100 * 60000 - 1;

// The number of decimals that shows a gap.
int Decimals(float difference) {
    float scale = 100;
    for (int decimals = 2; decimals <= 6; ++decimals, scale *= 10)
        if (std::floor(difference * scale) > 0) return decimals;
    return 2;
}

}  // namespace

bool IsValid(std::optional<float> time) {
    return time && *time > 0 && *time <= maxReplaySeconds;
}

bool IsValidOverall(std::optional<float> time) {
    return time && *time > 0 && *time <= maxOverallSeconds;
}

bool IsNewTimeValidAndBetter(std::optional<double> oldTime, std::optional<double> newTime) {
    // An equal time does not beat the old one.
    return newTime && (!oldTime || *newTime < *oldTime);
}

std::string FormatTime(float time, std::string_view format) {
    const int milliseconds = ToMilliseconds(time);
    // 83.5 seconds are 83500 milliseconds: 1 minute, 23 seconds and 500 milliseconds.
    return Engine::Format(format, milliseconds / 60000, milliseconds / 1000 % 60, milliseconds % 1000);
}

std::string FormatTime(std::optional<float> time, std::string_view invalidScoreText,
                       std::string_view format) {
    return IsValid(time) ? FormatTime(*time, format) : std::string(invalidScoreText);
}

std::string FormatOverallTime(std::optional<float> time, std::string_view invalidScoreText,
                              std::string_view format) {
    return IsValidOverall(time) ? FormatTime(*time, format) : std::string(invalidScoreText);
}

std::string FormatTime(std::optional<double> time) {
    return FormatTime(time ? std::optional(static_cast<float>(*time)) : std::nullopt, defaultInvalidScoreText,
                      defaultTimeFormat);
}

void FormatTimeFast(float time, std::string& output) {
    const int milliseconds = std::clamp(ToMilliseconds(time), 0, lastOnClock);
    output.resize(9);
    WriteClock(milliseconds, output);
    output[5] = '.';
    WriteDigits(&output[6], &output[9], milliseconds % 1000);
}

void FormatShortTimeFast(float time, std::string& output) {
    output.resize(5);
    WriteClock(std::clamp(ToMilliseconds(time), 0, lastOnClock), output);
}

std::string FormatTimeDiff(std::optional<float> time1, std::optional<float> time2) {
    if (!time1 || !time2) return {};
    const float difference = *time1 - *time2;
    // Doubled braces come out as single ones, so three decimals make the format "{0}{1:F3}" for
    // the next step.
    const std::string format = Engine::Format("{{0}}{{1:F{0}}}", Decimals(difference));
    // A negative number brings its own minus; only the plus has to be added.
    return Engine::Format(format, difference > 0 ? "+" : "", difference);
}

std::string FormatTimeDiffColored(std::optional<float> time1, std::optional<float> time2) {
    if (!time1 || !time2) return {};
    const char* const colour = *time1 > *time2 ? ColorScheme::red : ColorScheme::green;
    return Engine::Format("<color={0}>{1}</color>", colour, FormatTimeDiff(time1, time2));
}

}  // namespace Utils::RaceTimeUtil
