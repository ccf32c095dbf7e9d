/*
 * Tests the shape and the ground of a track: heights, slopes, materials, the height cache and the
 * search for points. Several tests start from Hills, where one lap is laid out by points and
 * repeated by the number of laps. AddExtents then puts 100 m before the laps and 300 m behind
 * them, so x on the first lap becomes x + 100. BuildCache has to run before cached heights are
 * read, and InvalidateCache takes them away again.
 */
#include "game/levels/TrackData.h"

#include <algorithm>
#include <cmath>

#include <gtest/gtest.h>

using Engine::Vector3;

namespace {

// The handles point 3 m straight to either side, so the track is level at each point.
void Add(TrackPoints& points, float x, float y, TrackMaterial material = TrackMaterial::Dirt) {
    points.push_back(std::make_shared<TrackPoint>(TrackPoint{{x, y, 0}, {-3, 0, 0}, {3, 0, 0}, material}));
}

// Two laps of 60 m, each 3 m higher at its end, with a hill and 10 m of sand.
TrackData Hills() {
    TrackData track;
    track.points.clear();
    track.laps = 2;
    Add(track.points, 0, 1);
    Add(track.points, 20, 9);
    Add(track.points, 30, 5, TrackMaterial::Sand);
    Add(track.points, 40, -2);
    Add(track.points, 60, 4);
    return track;
}

}  // namespace

TEST(TrackDataTest, ANewTrackIsFlat) {
    TrackData track;
    track.AddExtents();
    EXPECT_EQ(track.totalTrackLength(), 500);
    track.BuildCache(0.2f);
    // 500 m in steps of 0.2 m make 2500 stretches and thus 2501 heights.
    EXPECT_EQ(track.cachedHeights, std::vector<float>(2501, 0));
    EXPECT_EQ(track.cachedBackgroundHeights, std::vector<float>(2501, 0));
    for (const float slope : track.GenerateSlopeMap()) ASSERT_EQ(slope, 0.5f);
}

TEST(TrackDataTest, LapsRiseOnEachOther) {
    TrackData track = Hills();
    // Beyond either end the height of that end counts. At 80 the second lap has come 20 m far,
    // which gives 9 + 3 = 12, and the last lap ends at 4 + 3 = 7.
    EXPECT_EQ(track.GetElevation(-5), 1);
    EXPECT_EQ(track.GetElevation(20), 9);
    EXPECT_EQ(track.GetElevation(80), 12);
    EXPECT_EQ(track.GetElevation(1000), 7);
    EXPECT_GT(track.GetLeftIncline(10), 0.3f);
    EXPECT_LT(track.GetRightIncline(25), -0.3f);

    track.AddExtents();  // the start extent lies at height 0, the course goes on from there
    // The laps move 100 m on and 1 m down, as they began at height 1: the second hill was 12 at 80
    // and is now 11 at 180.
    const std::pair<float, float> heights[] = {{-1, 0},  {50, 0},   {100, 0}, {120, 8},
                                               {160, 3}, {180, 11}, {220, 6}, {9999, 6}};
    for (const auto& [x, height] : heights) EXPECT_NEAR(track.GetElevation(x), height, 1e-4) << x;
    EXPECT_NEAR(track.GetNormal(50).y, 1, 1e-6);

    track.points.clear();
    EXPECT_THROW(track.GetElevation(0), std::logic_error);
}

TEST(TrackDataTest, SurfacesBlendBetweenLapsButNotIntoTheExtents) {
    TrackData track = Hills();
    track.points.front()->material = TrackMaterial::Mud;
    track.AddExtents();
    using Mix = TrackMaterialProportions;
    EXPECT_EQ(track.GetMaterial(130), TrackMaterial::Dirt);  // a point still belongs to the ground left of it
    EXPECT_EQ(track.GetMaterial(130.1f), TrackMaterial::Sand);
    EXPECT_EQ(track.GetMaterialProportions(50), (Mix{255, 0, 0}));
    EXPECT_EQ(track.GetMaterialProportions(135), (Mix{0, 255, 0}));
    // The mud at the start of a lap goes over into the dirt of the start extent and of the lap before.
    EXPECT_EQ(track.GetMaterialProportions(100.1f), (Mix{119, 0, 136}));
    for (const float joint : {159.9f, 160.1f}) EXPECT_NEAR(track.GetMaterialProportions(joint).mud, 135, 20);
    EXPECT_LT(track.GetMaterialProportions(219.9f).mud, 20);
    track.laps = 0;
    EXPECT_EQ(track.GetMaterialProportions(135), (Mix{255, 0, 0}));
}

TEST(TrackDataTest, TheCacheFollowsTheTrack) {
    TrackData track = Hills();
    track.AddExtents();
    track.BuildCache(0.2f);
    ASSERT_EQ(track.cachedHeights.size(), 2601u);
    EXPECT_EQ(track.cachedHeights[600], track.GetElevation(0.2f * 600));
    EXPECT_EQ(track.GetCachedElevation(-3), track.cachedHeights.front());
    EXPECT_EQ(track.GetCachedElevation(1e9f), track.cachedHeights.back());
    EXPECT_NEAR(track.GetCachedElevation(110.1f), track.GetElevation(110.1f), 0.01);

    // The hills behind the track stay between its lowest point and the track, and touch it.
    const auto [lowest, highest] =
        std::minmax_element(track.cachedBackgroundHeights.begin(), track.cachedBackgroundHeights.end());
    EXPECT_EQ(*lowest, track.lowestHeight);
    EXPECT_GT(*highest, track.lowestHeight + 2);
    float gap = INFINITY;
    for (size_t i = 0; i < track.cachedHeights.size(); ++i) {
        ASSERT_LE(track.cachedBackgroundHeights[i], track.cachedHeights[i] + 1e-5f) << i;
        // Near the lowest point hills and track meet anyway, so only places more than 2 m above it
        // can show that they touch.
        if (track.cachedHeights[i] > track.lowestHeight + 2)
            gap = std::min(gap, track.cachedHeights[i] - track.cachedBackgroundHeights[i]);
    }
    EXPECT_LT(gap, 1e-4f);

    const TrackData copy(track);
    EXPECT_EQ(copy.cachedHeights, track.cachedHeights);
    // The copy has the cached heights but a lowestHeight of 0. Its points are objects of its own,
    // so moving a point of one track leaves the other alone.
    EXPECT_EQ(copy.lowestHeight, 0);
    EXPECT_NE(copy.points.front(), track.points.front());
    track.InvalidateCache();
    EXPECT_FALSE(track.hasCache());
    EXPECT_THROW(track.GetBackgroundElevation(0), std::logic_error);
}

TEST(TrackDataTest, FindsPointsWithATolerance) {
    const TrackData track = Hills();
    const std::pair<float, int> indices[] = {{-1, 0},    {0, 0},  {0.1f, 0}, {20, 0},
                                             {20.1f, 1}, {60, 3}, {61, 4}};
    // Left means strictly left: 20 still gives point 0, and 20.1 gives point 1. Before the first
    // point the answer is 0 as well.
    for (const auto& [x, index] : indices) EXPECT_EQ(TrackData::FindIndexLeftOf(track.points, x), index) << x;

    // The flag tells whether a point within the tolerance of x counts. The one at 20 is taken at
    // 19.95 with true and left out at 20.05 with false.
    EXPECT_EQ(track.GetTrackPointsLeftOf(19.95f, true).size(), 2u);
    EXPECT_EQ(track.GetTrackPointsLeftOf(20.05f, false).size(), 1u);
    EXPECT_EQ(track.GetTrackPointsRightOf(20.05f, true).size(), 4u);
    EXPECT_EQ(track.GetTrackPointsInBetween(20, 40, false, false), TrackPoints{track.points[2]});
    EXPECT_EQ(track.GetPointAtPos(20.1f, 0.2f), track.points[1]);
    EXPECT_EQ(track.GetPointAtPos(20.2f, 0.1f), nullptr);
}

TEST(TrackPointTest, FlipsItsHandles) {
    TrackPoint point{{5, 1, 0}, {-1, 2, 0}, {3, 4, 0}};
    point.Flip();
    // The handles swap sides and their x changes sign, while their heights stay: the right one (3,
    // 4) becomes the left one (-3, 4), which ends at (5 - 3, 1 + 4).
    EXPECT_EQ(point.controlLeft(), Vector3(2, 5, 0));
    EXPECT_EQ(point.controlRight(), Vector3(6, 3, 0));
}
