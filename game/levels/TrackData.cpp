/*
 * Answers what height, surface and slope the ground has at a place, by finding the stretch of the
 * course it lies in and solving the curve between two neighbouring points there. The course is
 * never laid out as one list: start extent, repeated laps and end extent are told apart by
 * subtracting lengths from x. BuildHeights samples these answers into a cache, from which
 * BuildBackgroundHeights then derives the hills. The searches rely on sorted points, and the
 * cached values hold until a point, an extent or the number of laps changes.
 */
#include "game/levels/TrackData.h"

#include "engine/data/PerEnumerator.h"
#include "engine/math/Scalar.h"
#include "game/foundation/Bezier.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>
#include <stdexcept>

using Engine::Vector3;

namespace {

// The shares of surfaces are blended over this many stretches of 0.2 m on either side.
constexpr float materialStep = 0.2f;
constexpr int materialReach = 14;

TrackPoints FlatPoints(float length) {
    const TrackPoint start{Vector3(0), {-1, 0, 0}, {1, 0, 0}}, end{{length, 0, 0}, {-1, 0, 0}, {1, 0, 0}};
    return {std::make_shared<TrackPoint>(start), std::make_shared<TrackPoint>(end)};
}

// The lists hold shared pointers, so copying a list alone would let a change to one track's points
// show up in the other.
TrackPoints CopyOf(const TrackPoints& points) {
    TrackPoints copy;
    copy.reserve(points.size());
    for (const auto& point : points) copy.push_back(std::make_shared<TrackPoint>(*point));
    return copy;
}

// Points with the same x keep their order, so sorting again changes nothing.
void Sort(TrackPoints& points) {
    std::stable_sort(points.begin(), points.end(),
                     [](const auto& a, const auto& b) { return a->position.x < b->position.x; });
}

float LengthOf(const TrackPoints& points) {
    return points.empty() ? 0 : points.back()->position.x - points.front()->position.x;
}

// The height at x between two neighbouring points, if their curve passes there.
std::optional<float> HeightBetween(const TrackPoint& left, const TrackPoint& right, float x) {
    if (x < left.position.x || x > right.position.x) return std::nullopt;
    Vector3 point;
    if (!Utils::Bezier::GetPointFromX(left.position, left.controlRight(), right.controlLeft(), right.position,
                                      x, point))
        return std::nullopt;
    return point.y;
}

std::optional<float> HeightAt(const TrackPoints& extent, float x) {
    for (size_t i = 1; i < extent.size(); ++i)
        if (const auto height = HeightBetween(*extent[i - 1], *extent[i], x)) return height;
    return std::nullopt;
}

std::optional<TrackMaterial> MaterialAt(const TrackPoints& extent, float x) {
    // A point's material covers the stretch up to the next point. Where two stretches meet, the
    // left one is found first and wins.
    for (size_t i = 1; i < extent.size(); ++i)
        if (extent[i - 1]->position.x <= x && x <= extent[i]->position.x) return extent[i - 1]->material;
    return std::nullopt;
}

// The height between two samples; beyond the last one its height.
float Sample(const std::vector<float>& heights, float step, float x) {
    if (heights.empty()) throw std::logic_error("Cache has not been built yet");
    const float position = x / step;
    // The negated test also catches NaN, which would otherwise be cast to an index.
    if (!(position > 0)) return heights.front();
    if (position >= static_cast<float>(heights.size() - 1)) return heights.back();
    const auto i = static_cast<size_t>(position);
    // With a step of 0.5, x = 1.2 gives position 2.4: sample 2 plus 0.4 of the way to sample 3.
    // The check above makes sure that sample i + 1 exists.
    return heights[i] + (position - static_cast<float>(i)) * (heights[i + 1] - heights[i]);
}

// The slope between two places 0.1 m apart, both kept on the lap.
float Incline(const TrackData& track, float from, float to) {
    const auto height = [&](float x) {
        return track.GetElevation(std::clamp(x, track.left(), track.right()));
    };
    // The divisor stays 0.1 even where a place was clamped, so the slope to the right of the last
    // point is 0, and so is the one to the left of the first.
    return (height(to) - height(from)) / 0.1f;
}

// The lowest sum of a value and of a valley there, whose bottom lies under each value in turn.
std::vector<float> LowestNearby(const std::vector<float>& values, const std::vector<float>& valley,
                                int bottom) {
    // Whole blocks are skipped when even their lowest value lies too high.
    constexpr int block = 64;
    // For each centre this finds the minimum of values[i] + valley[bottom + i - centre], walking
    // outwards to both sides. The valley must not fall on the way from its bottom to either end,
    // and values must not be empty. Values 3, 0, 5 with the valley 1, 0, 1 and bottom 1 give 1, 0,
    // 1: the 0 in the middle reaches its neighbours at a cost of 1.
    std::vector<float> lows;
    for (auto start = values.begin(); start != values.end();) {
        const auto next = start + std::min<ptrdiff_t>(block, values.end() - start);
        lows.push_back(*std::min_element(start, next));
        start = next;
    }
    const float least = *std::min_element(lows.begin(), lows.end());

    const int count = static_cast<int>(values.size());
    std::vector<float> result;
    for (int centre = 0; centre < count; ++centre) {
        float lowest = values[centre] + valley[bottom];
        for (const int way : {-1, 1}) {
            const int first = std::max(centre - bottom, 0);
            const int last = std::min(centre - bottom + static_cast<int>(valley.size()), count) - 1;
            for (int i = centre + way; first <= i && i <= last;) {
                const float depth = valley[bottom + i - centre];
                if (least + depth >= lowest) break;  // it only rises from here on
                const bool isBlockAhead = i % block == (way > 0 ? 0 : block - 1);
                // This holds only on the block's first value in walking direction. The depth there
                // is the least in the whole block, so if the block's lowest value plus that depth
                // is no gain, nothing in it is. A jump of 64 lands on the near edge of the next
                // block.
                if (isBlockAhead && lows[i / block] + depth >= lowest) {
                    i += way * block;
                    continue;
                }
                lowest = std::min(lowest, values[i] + depth);
                i += way;
            }
        }
        result.push_back(lowest);
    }
    return result;
}

}  // namespace

TrackData::TrackData() : points(FlatPoints(100)) {}

// Written out because a memberwise copy would share the points. The declared move assignment also
// rules out copy assignment, so one track is set from another through a copy that is then moved.
TrackData::TrackData(const TrackData& other)
    : startPoints(CopyOf(other.startPoints)),
      endPoints(CopyOf(other.endPoints)),
      points(CopyOf(other.points)),
      laps(other.laps),
      lapOffset(other.lapOffset),
      cachedHeightsStep(other.cachedHeightsStep),
      cachedHeights(other.cachedHeights),
      cachedBackgroundHeights(other.cachedBackgroundHeights) {}

float TrackData::startExtentLength() const {
    return LengthOf(startPoints);
}

float TrackData::endExtentLength() const {
    return LengthOf(endPoints);
}

float TrackData::totalTrackLength() const {
    return startExtentLength() + endExtentLength() + lapLength() * static_cast<float>(laps);
}

void TrackData::AddExtents() {
    startPoints = FlatPoints(100);
    endPoints = FlatPoints(300);
}

void TrackData::SortPoints() {
    Sort(points);
}

float TrackData::GetElevation(float x) const {
    if (points.empty()) throw std::logic_error("TrackData contains no points");
    const float first = points.front()->position.y, last = points.back()->position.y;

    // What is added to the lap's own heights to join the stretches. With a start extent level at 0
    // and a lap from height 2 to 5, base becomes -2 and the first lap runs from 0 to 3. The next
    // lap adds 5 - 2 to base and runs from 3 to 6, where the end extent goes on.
    float base = 0;
    if (x <= 0) return startPoints.empty() ? first : startPoints.front()->position.y;
    if (!startPoints.empty()) {
        const float length = startExtentLength();
        if (x <= length)
            if (const auto height = HeightAt(startPoints, x)) return *height;
        base = startPoints.back()->position.y - startPoints.front()->position.y - first;
        x -= length;
    }

    const float length = lapLength();
    for (int lap = 0; lap < laps; ++lap) {
        if (lap > 0) base += last - first;
        if (x <= length) {
            const size_t i = FindIndexLeftOf(points, x);
            // For an x beyond the last point the index is that of the last point itself, which has
            // no right neighbour.
            if (i + 1 < points.size())
                if (const auto height = HeightBetween(*points[i], *points[i + 1], x)) return base + *height;
        }
        x -= length;
    }

    base += last;
    if (endPoints.empty()) return base;
    // Heights of the end extent count from the end of the last lap. Past its last point the ground
    // stays level.
    return base + HeightAt(endPoints, x).value_or(endPoints.back()->position.y);
}

TrackMaterial TrackData::GetMaterial(float x) const {
    if (const auto material = MaterialAt(startPoints, x)) return *material;
    float offset = startExtentLength();
    for (int lap = 0; lap < laps; ++lap, offset += lapLength()) {
        const float lapX = x - offset;
        // The right end is left out, so a joint between two laps belongs to the later one. At a
        // point inside the lap, FindIndexLeftOf still gives the stretch before it.
        if (left() <= lapX && lapX < right()) return points[FindIndexLeftOf(points, lapX)]->material;
    }
    const float endX = x - (startExtentLength() + static_cast<float>(laps) * lapLength());
    return MaterialAt(endPoints, endX).value_or(TrackMaterial::Dirt);
}

TrackMaterialProportions TrackData::GetMaterialProportions(float x) const {
    const float start = startExtentLength(), length = lapLength();
    const int count = static_cast<int>(length / materialStep) + 1;
    for (int lap = 0; lap < laps; ++lap) {
        const float lapX = x - start - static_cast<float>(lap) * length;
        if (lapX < left() || lapX >= right()) continue;

        // Laps blend into each other; beyond the first and the last one lies dirt.
        Engine::PerEnumerator<TrackMaterial, int> weights;
        const int centre = static_cast<int>(lapX / materialStep);
        for (int distance = -materialReach; distance <= materialReach; ++distance) {
            const int i = centre + distance;
            TrackMaterial material = TrackMaterial::Dirt;
            if ((i >= 0 || lap > 0) && (i < count || lap < laps - 1)) {
                // In C++ the remainder keeps the sign, so -3 % 151 is -3; adding the count makes
                // it 148, a stretch near the end of the lap.
                const int wrapped = (i % count + count) % count;
                material = GetMaterial(start + materialStep * static_cast<float>(wrapped) + materialStep / 2);
            }
            weights[material] += materialReach + 1 - std::abs(distance);
        }
        // The weights rise from 1 to 15 and fall back to 1, which adds up to 15 * 15 = 225. One
        // surface all around thus gets the full 255.
        constexpr int sum = (materialReach + 1) * (materialReach + 1);
        const auto share = [&](TrackMaterial material) {
            // Division rounds down, so the shares may add up to a little less than 255: weights of
            // 113 and 112 become 128 and 126.
            return static_cast<uint8_t>(weights[material] * 255 / sum);
        };
        return {share(TrackMaterial::Dirt), share(TrackMaterial::Sand), share(TrackMaterial::Mud)};
    }
    return {255, 0, 0};
}

Vector3 TrackData::GetTangent(float x) const {
    const float before = x - 0.1f, after = x + 0.1f;
    return Engine::Normalize(Vector3(after, GetElevation(after), 0) -
                             Vector3(before, GetElevation(before), 0));
}

Vector3 TrackData::GetNormal(float x) const {
    const Vector3 tangent = GetTangent(x);
    // The tangent turned left by 90 degrees. The tangent runs towards greater x, so its x is
    // positive and the normal points upwards.
    return {-tangent.y, tangent.x, 0};
}

float TrackData::GetLeftIncline(float x) const {
    return Incline(*this, x - 0.1f, x);
}

float TrackData::GetRightIncline(float x) const {
    return Incline(*this, x, x + 0.1f);
}

void TrackData::BuildHeights(float step) {
    SortPoints();
    // Clears the hills as well, which would not fit the new samples; hasCache is then false until
    // they are built again.
    InvalidateCache();
    cachedHeightsStep = step;
    // Rounded up, so that the last sample lies at the end of the course or just past it: 700 m at
    // a step of 0.5 give 1401 samples, counting the one at 0. The step must be above 0.
    const int last = static_cast<int>(std::ceil(totalTrackLength() * (1 / step)));
    cachedHeights.reserve(last + 1);
    // Each x is multiplied out and not added up, so rounding errors do not grow along the course.
    for (int i = 0; i <= last; ++i) cachedHeights.push_back(GetElevation(step * static_cast<float>(i)));
    lowestHeight = *std::min_element(cachedHeights.begin(), cachedHeights.end());
}

void TrackData::BuildCache(float step) {
    BuildHeights(step);
    BuildBackgroundHeights();
}

void TrackData::InvalidateCache() {
    cachedHeights.clear();
    cachedBackgroundHeights.clear();
}

// Lays a broad hill under each sample: as high as the sample allows, but lowered until it lies nowhere above
// the track.
void TrackData::BuildBackgroundHeights() {
    // How far the hill lies below its top. x is added up in single precision, as for all stored caches.
    std::vector<float> drops;
    for (float x = -1000; x <= 1000; x += cachedHeightsStep) {
        Vector3 point;
        // A hill 2000 m wide. With its inner control points at 500, the curve reaches three
        // quarters of that, 375 m, in the middle and falls off to both sides, as LowestNearby
        // needs.
        Utils::Bezier::GetPointFromX({-1000, 0, 0}, {500, 500, 0}, {-500, 500, 0}, {1000, 0, 0}, x, point);
        drops.push_back(point.y);
    }
    const float top = *std::max_element(drops.begin(), drops.end());
    for (float& drop : drops) drop = top - drop;

    // The hills' tops, and then the highest hill over each sample, both as the lowest of something.
    const int middle = static_cast<int>(drops.size() / 2);
    // A hill centred on a sample may be at most as high as each track height plus the hill's drop
    // at that place. The lowest of these sums is therefore its highest possible top.
    std::vector<float> tops = LowestNearby(cachedHeights, drops, middle);
    for (float& height : tops) height = -height;
    // Now the centre is a sample and the hills lie around it, so each drop is looked up from the
    // opposite side. The bottom moves along: with 4 drops it goes from index 2 to 1, with 5 it
    // stays at 2.
    std::ranges::reverse(drops);
    // The highest of top - drop equals minus the lowest of -top + drop, so the same search serves
    // again between the two changes of sign.
    cachedBackgroundHeights = LowestNearby(tops, drops, static_cast<int>(drops.size()) - 1 - middle);
    for (float& height : cachedBackgroundHeights) height = -height;
}

float TrackData::GetCachedElevation(float x) const {
    return Sample(cachedHeights, cachedHeightsStep, x);
}

float TrackData::GetBackgroundElevation(float x) const {
    return Sample(cachedBackgroundHeights, cachedHeightsStep, x);
}

float TrackData::GetSampledSlope(size_t sample) const {
    const Vector3 normal = GetNormal(cachedHeightsStep * static_cast<float>(sample));
    // The normal's y is above 0, so the angle lies between 0 and pi and the result between 0 and
    // 1.
    return std::atan2(normal.y, normal.x) / std::numbers::pi_v<float>;
}

std::vector<float> TrackData::GenerateSlopeMap() const {
    if (cachedHeights.empty() || !(cachedHeightsStep > 0))
        throw std::logic_error("Cache has not been built yet");
    std::vector<float> slopes(cachedHeights.size());
    // Slopes come from the points themselves; the cache gives only the step and the number of
    // samples. Extents must thus still be what they were when it was built.
    for (size_t i = 0; i < slopes.size(); ++i) slopes[i] = GetSampledSlope(i);
    return slopes;
}

int TrackData::FindIndexLeftOf(const TrackPoints& list, float x) {
    const auto next = std::lower_bound(list.begin(), list.end(), x, [](const auto& point, float value) {
        return point->position.x < value;
    });
    // For points at 0, 10 and 20, x = 10 gives 0 and x = 25 gives 2, the last index. An empty list
    // gives 0 as well, which is then no valid index.
    return std::max(0, static_cast<int>(next - list.begin()) - 1);
}

std::shared_ptr<TrackPoint> TrackData::GetPointAtPos(float x, float epsilon) const {
    // Takes the first match in list order, even if a later point lies nearer.
    for (const auto& point : points)
        if (x - epsilon < point->position.x && point->position.x < x + epsilon) return point;
    return nullptr;
}

TrackPoints TrackData::GetTrackPointsLeftOf(float x, bool inclusive) const {
    return GetTrackPointsInBetween(-std::numeric_limits<float>::infinity(), x, true, inclusive);
}

TrackPoints TrackData::GetTrackPointsRightOf(float x, bool inclusive) const {
    return GetTrackPointsInBetween(x, std::numeric_limits<float>::infinity(), inclusive, true);
}

TrackPoints TrackData::GetTrackPointsInBetween(float from, float to, bool inclusiveLeft,
                                               bool inclusiveRight) const {
    // Between 10 and 20, inclusive ends search from 9.9 to 20.1 and the others from 10.1 to 19.9.
    // Infinite ends stay infinite.
    const float lowest = inclusiveLeft ? from - 0.1f : from + 0.1f;
    const float highest = inclusiveRight ? to + 0.1f : to - 0.1f;
    TrackPoints found;
    // The result shares its points with the track: moving one changes the lap and outdates the
    // cache. Only the new list is sorted, not the lap.
    for (const auto& point : points)
        if (lowest < point->position.x && point->position.x < highest) found.push_back(point);
    Sort(found);
    return found;
}
