#pragma once

#include "engine/core/DateTime.h"

#include <vector>

namespace Engine {

/// How far the clocks of a place are ahead of UTC, with their changes from 2015 to 2045; earlier and later
/// the nearest offset counts. Can be kept as text. A new one is UTC.
class TimeZone {
public:
    /// The zone that the device is set to, read once.
    static const TimeZone& Device();

    TimeSpan Offset(const DateTime& utc) const;
    /// The time of the place at a moment, of unspecified kind, and back. In the hour that an autumn night has
    /// twice the first one counts.
    DateTime FromUtc(const DateTime& utc) const;
    DateTime ToUtc(const DateTime& local) const;

    std::string ToText() const;
    static std::optional<TimeZone> Parse(std::string_view text);

private:
    struct Change {
        int64_t second;  ///< when it happens, in seconds since 1970-01-01 UTC
        int64_t offset;  ///< ahead of UTC from then on, in seconds
    };
    std::vector<Change> changes{{0, 0}};  ///< by rising time; the first one's offset also holds before it
};

}  // namespace Engine
