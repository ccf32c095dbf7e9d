#include "game/levels/TrackRules.h"

#include "engine/data/FormatError.h"

#include <algorithm>
#include <cmath>

using Engine::FormatError;
using Engine::Vector3;

void RequireRideable(const TrackData& track) {
    constexpr float longestCourse = 30'000;  // metres; nobody rides farther within the longest race time
    const auto isFinite = [](const Vector3& v) { return std::isfinite(v.x) && std::isfinite(v.y); };
    if (track.points.size() < 2) throw FormatError("The track has no length");
    for (const auto& point : track.points)
        if (!isFinite(point->position) || !isFinite(point->controlLocalLeft) ||
            !isFinite(point->controlLocalRight))
            throw FormatError("The track has a point without a place");
    if (!std::ranges::is_sorted(track.points, {}, [](const auto& point) { return point->position.x; }))
        throw FormatError("The track runs backwards");
    if (!(track.lapLength() > 0)) throw FormatError("The track has no length");
    if (track.laps < 1 || !(track.totalTrackLength() <= longestCourse))
        throw FormatError("The track cannot have " + std::to_string(track.laps) + " laps");
}
