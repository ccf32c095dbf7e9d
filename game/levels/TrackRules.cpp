/*
 * Turns the points of a lap into a course with sampled heights, or raises a FormatError.
 * BuildCourse checks the points before it samples them, and the samples once they are there. It
 * works on the caller's track directly, so a refused one may be left half built.
 */
#include "game/levels/TrackRules.h"

#include "engine/data/FormatError.h"

#include <algorithm>
#include <cmath>

using Engine::FormatError;
using Engine::Vector3;

namespace {

// Metres. Nobody rides farther within the longest race time, and no hill that one can ride is as high.
constexpr float longestCourse = 30'000, highestPlace = 5'000, highestCliff = 100;

void RequireCourse(const TrackData& track) {
    const auto isFinite = [](const Vector3& v) { return std::isfinite(v.x) && std::isfinite(v.y); };
    if (track.points.size() < 2) throw FormatError("The track has no length");
    if (track.points.size() > mostTrackPoints) throw FormatError("The track has too many points");
    // Must come before the check of the order: comparisons with NaN are false, so such a point
    // would pass there.
    for (const auto& point : track.points)
        if (!isFinite(point->position) || !isFinite(point->controlLocalLeft) ||
            !isFinite(point->controlLocalRight))
            throw FormatError("The track has a point without a place");
    if (!std::ranges::is_sorted(track.points, {}, [](const auto& point) { return point->position.x; }))
        throw FormatError("The track runs backwards");
    // The negated comparison refuses NaN as well, which a plain "<= 0" would let through.
    if (!(track.lapLength() > 0)) throw FormatError("The track has no length");
    if (track.laps < 1 || !(track.totalTrackLength() <= longestCourse))
        throw FormatError("The track is too long");
}

void RequireHills(const std::vector<float>& heights) {
    for (size_t i = 1; i < heights.size(); ++i) {
        if (!(std::abs(heights[i]) <= highestPlace)) throw FormatError("The track is too high or too deep");
        // The limit is for two neighbouring samples, whatever the step: from 0 to 100 passes, from
        // 0 to 101 does not.
        if (!(std::abs(heights[i] - heights[i - 1]) <= highestCliff))
            throw FormatError("The track has a cliff that is too high");
    }
}

}  // namespace

void BuildCourse(TrackData& track, float step) {
    track.AddExtents();
    RequireCourse(track);
    track.BuildHeights(step);
    RequireHills(track.cachedHeights);
}
