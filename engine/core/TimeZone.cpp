/*
 * Samples the device's offsets from UTC into a short list of changes, and answers questions from
 * that list alone. Offset looks up a moment, and FromUtc and ToUtc build on it. The list must hold
 * at least one entry, which the default, Device and Parse all ensure.
 */
#include "engine/core/TimeZone.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <sstream>

namespace Engine {
namespace {

constexpr int64_t firstSecond = 1420070400;  // 2015-01-01
constexpr int64_t lastSecond = 2366841600;   // 2045-01-01
constexpr int64_t week = 7 * 24 * 3600;

int64_t DeviceOffset(int64_t second) {
    const time_t time = second;
    tm local;
    localtime_r(&time, &local);
    return local.tm_gmtoff;
}

}  // namespace

const TimeZone& TimeZone::Device() {
    static const TimeZone device = [] {
        TimeZone zone;
        zone.changes = {{firstSecond, DeviceOffset(firstSecond)}};
        // Asks once a week, which rests on an offset lasting longer than that. Only where the
        // answer differs from the last one is the exact second searched for.
        for (int64_t before = firstSecond; before < lastSecond; before += week) {
            int64_t after = before + week;
            const int64_t offset = DeviceOffset(after);
            if (offset == zone.changes.back().offset) continue;
            // Halves the gap while the old offset holds at one end and the new one at the other.
            // About 20 rounds bring a week down to one second, and after is then the first second
            // of the new offset.
            for (int64_t same = before; after - same > 1;) {
                const int64_t middle = (same + after) / 2;
                (DeviceOffset(middle) == offset ? after : same) = middle;
            }
            zone.changes.push_back({after, offset});
        }
        return zone;
    }();
    return device;
}

TimeSpan TimeZone::Offset(const DateTime& utc) const {
    const int64_t second = (utc - DateTime::unixEpoch).ticks / TimeSpan::ticksPerSecond;
    const auto next =
        std::upper_bound(changes.begin() + 1, changes.end(), second,
                         [](int64_t searched, const Change& change) { return searched < change.second; });
    return {next[-1].offset * TimeSpan::ticksPerSecond};
}

DateTime TimeZone::FromUtc(const DateTime& utc) const {
    return DateTime{utc.ticks} + Offset(utc);
}

DateTime TimeZone::ToUtc(const DateTime& local) const {
    const DateTime asUtc{local.ticks, DateTime::Kind::Utc};
    // Clocks change by some hours at most: the offsets of a day before and after are the only candidates.
    const DateTime early = asUtc - Offset(asUtc - TimeSpan::Days(1));
    return FromUtc(early) == local ? early : asUtc - Offset(asUtc + TimeSpan::Days(1));
}

std::string TimeZone::ToText() const {
    std::string text;
    for (const Change& change : changes)
        text +=
            (text.empty() ? "" : " ") + std::to_string(change.second) + ':' + std::to_string(change.offset);
    return text;
}

std::optional<TimeZone> TimeZone::Parse(std::string_view text) {
    TimeZone zone;
    zone.changes.clear();
    std::istringstream stream{std::string(text)};
    char colon;
    for (Change change; stream >> change.second >> colon >> change.offset;) {
        if (std::abs(change.offset) > 24 * 3600) return {};
        zone.changes.push_back(change);
    }
    // Writing the list again and comparing catches what the stream lets pass, such as another
    // separator, extra spaces or a rest that is no number.
    const bool isReadable = !zone.changes.empty() && zone.ToText() == text;
    return isReadable ? std::optional(zone) : std::nullopt;
}

}  // namespace Engine
