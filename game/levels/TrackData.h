#pragma once

#include "game/levels/TrackPoint.h"
#include "game/simulation/TrackMaterialProportions.h"

/// The ground of a level seen from the side: one lap, driven several times in a row, between a flat start
/// extent and a flat end extent. Lengths and heights are in metres.
///
/// Queries take an x on the course, which counts from the start of the start extent through all laps to the
/// end of the end extent. Each lap begins where the one before it ended, also in height. `points` must be
/// sorted, and the first one lies at 0.
struct TrackData {
    static constexpr float minTrackLength = 30;
    /// How far the finish line may be moved, in laps.
    static constexpr float maxLapOffset = 0.9f;

    TrackPoints startPoints;  ///< the start extent; a track has extents only while a level is built from it
    TrackPoints endPoints;    ///< the end extent, x counted from the end of the last lap
    TrackPoints points;       ///< one lap
    int laps = 1;
    float lapOffset = -5;  ///< from the end of a lap to its lap or finish line

    // The course sampled at a fixed step: sample i lies at x = i * cachedHeightsStep.
    float cachedHeightsStep = 0;
    std::vector<float> cachedHeights;
    std::vector<float> cachedBackgroundHeights;  ///< smooth hills that touch the track from below
    float lowestHeight = 0;

    /// A flat lap of 100 m on dirt.
    TrackData();
    /// A copy has points of its own. Its `lowestHeight` is 0 until its cache is built anew.
    TrackData(const TrackData& other);
    TrackData(TrackData&&) = default;
    TrackData& operator=(TrackData&&) = default;

    float left() const { return points.front()->position.x; }
    float right() const { return points.back()->position.x; }
    float lapLength() const { return right() - left(); }
    float startExtentLength() const;
    float endExtentLength() const;
    float totalTrackLength() const;

    /// Gives the track a start extent of 100 m and an end extent of 300 m.
    void AddExtents();
    void SortPoints();

    float GetElevation(float x) const;
    TrackMaterial GetMaterial(float x) const;
    /// The surfaces within 3 m on either side; the nearer ones count more.
    TrackMaterialProportions GetMaterialProportions(float x) const;
    /// The direction of the ground, and the one away from it.
    Engine::Vector3 GetTangent(float x) const;
    Engine::Vector3 GetNormal(float x) const;
    /// The slope just left and just right of an x on the lap: 1 rises by 45 degrees.
    float GetLeftIncline(float x) const;
    float GetRightIncline(float x) const;

    bool hasCache() const { return !cachedHeights.empty() && !cachedBackgroundHeights.empty(); }
    /// Samples the course. Whoever changes the track invalidates its cache.
    void BuildCache(float step);
    /// The same without the hills behind the track, which take most of the time and only files hold.
    void BuildHeights(float step);
    void InvalidateCache();
    /// The heights between the samples. These need the cache, and so does the slope map.
    float GetCachedElevation(float x) const;
    float GetBackgroundElevation(float x) const;
    /// The slope at a sample: 0.5 is level, 0.75 rises and 0.25 falls by 45 degrees.
    float GetSampledSlope(size_t sample) const;
    std::vector<float> GenerateSlopeMap() const;  ///< of all samples

    /// The index i with list[i] < x <= list[i + 1], or the nearest one when x lies outside the list.
    static int FindIndexLeftOf(const TrackPoints& list, float x);

    /// The first point of the lap that is nearer to x than epsilon, or none.
    std::shared_ptr<TrackPoint> GetPointAtPos(float x, float epsilon) const;
    /// The lap's points beside an x or between two. An inclusive end also takes points that lie up to 0.1
    /// beyond it; another one leaves out those that are not at least 0.1 away.
    TrackPoints GetTrackPointsLeftOf(float x, bool inclusive) const;
    TrackPoints GetTrackPointsRightOf(float x, bool inclusive) const;
    TrackPoints GetTrackPointsInBetween(float left, float right, bool inclusiveLeft,
                                        bool inclusiveRight) const;

    ENGINE_DESCRIBE(TrackData, (), laps, lapOffset, lapLength, totalTrackLength, startPoints, points,
                    endPoints, lowestHeight, cachedHeightsStep, cachedHeights, cachedBackgroundHeights)

private:
    void BuildBackgroundHeights();
};
